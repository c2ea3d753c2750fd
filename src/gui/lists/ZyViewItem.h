#pragma once

#include "gui/base/ZyContentData.h"
#include "gui/base/ZyStyleParts.h"
#include "gui/base/ZyWeakTarget.h"

class ZyXMLItem;

/// What the rows of lists, menus and trees have in common. Derive from their items to keep more with a row.
///
/// An item doesn't tell its control of changes: call the control's Refresh afterwards. Whoever keeps an item
/// that it doesn't own, such as an event in the queue, holds a ZyWeakPointer.
class ZyViewItem : public ZyObject, public ZyWeakTarget
{
public:
    const ZyContentData& GetContent() const { return m_content; }
    /// A single line without room for all of it loses its middle: names often differ at their ends.
    virtual void SetContent(ZyContentData content);
    /// Names the item in searches and in stored state, where case doesn't count. An item without a key isn't stored.
    virtual ZyString GetKey() const { return m_content.GetText(); }

    /// Grayed counts as checked.
    ZyCheckBoxState GetToggledCheck() const;

    /// Reads the content's attributes, "check", "hascheckbox" and "enabled".
    void LoadFromXml(const ZyXMLItem& item);
    /// The attribute "check" of a description or a stored state; off without one.
    static ZyCheckBoxState ReadCheck(const ZyXMLItem& item);

    ZyCheckBoxState check = ZyCheckBoxState::Off;
    bool hasCheckBox = true; ///< Shown only by a control that has item checks.
    bool isEnabled = true;

protected:
    explicit ZyViewItem(ZyContentData content) { ZyViewItem::SetContent(std::move(content)); }

private:
    ZyContentData m_content;
};
