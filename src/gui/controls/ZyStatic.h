#pragma once

#include "gui/base/ZyControlContent.h"

#include <optional>

/// Shows a text, a picture or markup that the user can't change.
class ZyStatic : public ZyControlContent
{
public:
    /// Unless it stretches, it keeps the width of its content.
    explicit ZyStatic(ZyString name = {}, ZyContentData content = ZyString(), bool stretches = false);

    /// Puts a label and, behind it, one of the parent's children into the parent's last layout. A parent without one
    /// gets a grid of two columns. The label is shown, hidden and enabled together with the control.
    static ZyStatic& CreateLabel(ZyControl& parent, ZyContentData content, ZyControl& control);

    /// Makes it at least as wide as a label of that text, so that labels in different layouts end in line.
    void MakeRoomFor(ZyContentData other);

    ZySize ComputeMinimalSize() override;

private:
    std::optional<ZyContentData> m_other;
};

/// A text that takes all the room that it gets, and wraps to it.
class ZyStaticMultiLine final : public ZyStatic
{
public:
    explicit ZyStaticMultiLine(ZyString name = {}, ZyContentData content = ZyString());
};
