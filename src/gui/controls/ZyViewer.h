#pragma once

#include "gui/base/ZyContentData.h"
#include "gui/controls/ZyScroller.h"

class ZyStatic;

/// Shows a long text or document, wrapped to its width, with a vertical scroll bar.
class ZyViewer final : public ZyScroller
{
public:
    /// One that sizes itself asks for room for all of its content, in the screen's proportions and up to half of it.
    ZyViewer(ZyString name, ZyContentData content, bool sizesItself);

    ZyStatic& GetStatic() const { return *m_static; }

protected:
    ZySize ComputeMinimalView() const override;
    ZySize MeasureContent(ZySize view) const override;

private:
    ZySize ChooseSize(ZySize largest) const;
    int GetContentHeight(int width) const;

    ZyStatic* m_static;
    bool m_sizesItself;
};
