#pragma once

#include "gui/base/ZyContentData.h"
#include "gui/controls/ZyScroller.h"

class ZyLayoutOccupyBorder;
class ZyStatic;

/// Shows a long text or document, wrapped to its width, with a vertical scroll bar. While there is more than fits, the
/// keys lead here, and scroll it.
class ZyViewer final : public ZyScroller
{
public:
    /// One that sizes itself asks for room for all of its content, in the screen's proportions and up to half of it.
    ZyViewer(ZyString name, ZyContentData content, bool sizesItself);

    ZyStatic& GetStatic() const { return *m_static; }
    /// Before the style scales it. Lines grow with the viewer only up to that, so that they stay easy to read.
    void SetLongestLine(int width);

protected:
    ZySize ComputeMinimalView() const override;
    ZySize MeasureContent(ZySize view) const override;
    void UpdatePlacement() override;
    bool OnKeyDown(const ZyKeyEvent& event) override;

private:
    ZySize ChooseSize(ZySize largest) const;
    int GetContentHeight(int width) const;

    ZyStatic* m_static;
    ZyLayoutOccupyBorder& m_margins;
    std::optional<int> m_longestLine;
    bool m_sizesItself;
};
