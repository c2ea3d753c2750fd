#pragma once

#include "gui/base/ZyContentData.h"
#include "gui/base/ZyControl.h"

/// The base of controls that show a content: it measures it, paints it, and reads it from a description.
class ZyControlContent : public ZyControl
{
public:
    explicit ZyControlContent(ZyString name = {}, ZyContentData content = {});

    const ZyContentData& GetContent() const { return m_content; }
    /// Repaints. Who wants the control to grow with it calls InvalidateMinimalSize.
    void SetContent(ZyContentData content);
    /// Changes only the content's plain text, and repaints only when that is a new one.
    void SetContentText(const ZyString& text);

    void LoadFromXml(const ZyXMLItem& item) override;
    ZySize ComputeMinimalSize() override;
    int ComputePlasticSize(ZyAxis axis, int length) const override;
    void Paint(ZyDrawer& drawer) override;

protected:
    /// Lets a control put its own look on every content that it is given. The constructor can't call it.
    virtual void OnContentSet(ZyContentData& /*content*/) {}
    /// What is measured and painted: a switched button shows another content.
    virtual const ZyContentData& GetShownContent() const { return m_content; }

private:
    ZyContentData m_content;
};
