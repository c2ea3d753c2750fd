#pragma once

#include "core/ZyObject.h"
#include "gui/base/ZyAxis.h"

#include <vector>

class ZyControl;
class ZyStyle;

/// What a control's chain of layouts needs, added up layout by layout.
struct ZyLayoutSizes
{
    ZySize used{0, 0}; ///< Taken by the strips so far, each with its spacing.
    ZySize need{0, 0}; ///< Still needed inside of what the strips leave.
    /// The part of a strip's trailing spacing that nothing uses, at the left and top and at the right and bottom.
    ZySize spareLow{0, 0}, spareHigh{0, 0};

    /// Counts a strip, whose extent has its trailing spacing in it, and returns what of that spacing nothing uses.
    int AddStrip(ZyAxis axis, int extent, int spacing);
};

/// Places some of a control's children and hands the rest of the room to the next layout of the control's chain.
///
/// A control's chain owns its layouts. A layout owns no control: it lets go of them when it dies, and they leave it
/// when they die or join another one.
class ZyLayout : public ZyObject
{
public:
    /// What a control counts with: the size that it has now, or the least that it can be given.
    enum class SizeComputer
    {
        Current,
        Minimal
    };

    ~ZyLayout() override;

    /// Adds a control with the layout's default margins and none of the wishes that only a former layout understood.
    virtual void AddControl(ZyControl& control);
    /// Throws "Index out of range." for a control that isn't here.
    virtual void Detach(ZyControl& control);
    /// Moves a control to another place in the order of a row, a column or of pages, at most to the end. Cells and
    /// corners keep theirs. Throws like Detach.
    void MoveControl(ZyControl& control, std::size_t index);

    /// Places the controls inside the area and returns what is left of it.
    virtual ZyRect Arrange(ZyControl& owner, const ZyRect& area);
    virtual void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure);
    /// The only one of its controls that shows, or null where they lie side by side.
    virtual ZyControl* GetPage() const { return nullptr; }
    /// The axes along which the controls want to grow with their owner.
    virtual ZyVector2DT<bool> GetAdaptSize() const { return {false, false}; }

    /// Where the content of a window scrolls, the first layouts may stay in place: a row of buttons.
    void SetStaysInView(bool stays) { m_staysInView = stays; }
    bool StaysInView() const { return m_staysInView; }

    /// Room between controls beyond what the style gives, in pixels.
    void SetSpace(int space) { m_space = space; }
    /// More of it, before the style scales it. Below 0 it is taken off the style's own, which has one size.
    void SetUnscaledSpace(int space) { m_unscaledSpace = space; }
    /// Margins for each control that is added from now on; below 0 a control keeps its own.
    void SetDefaultBorder(ZySize border) { m_defaultBorder = border; }

    const std::vector<ZyControl*>& GetControls() const { return m_controls; }
    virtual bool IsEmpty() const { return m_controls.empty(); }

    /// On each side of a control, at the size of its style.
    static int GetMargin(const ZyControl& control, ZyAxis axis);
    static int GetSpaceBehind(const ZyControl& control, ZyAxis axis);
    /// What a control counts for along an axis, without its margins.
    static int MeasureExtent(const ZyControl& control, ZyAxis axis, SizeComputer measure);
    /// The same with its margins.
    static int Measure(const ZyControl& control, ZyAxis axis, SizeComputer measure);
    /// What a plastic control takes along the other axis for a length along the given one, both with its margins.
    static int MeasurePlastic(const ZyControl& control, ZyAxis axis, int length);
    /// Gives a control its place and, where it stretches, its size inside a cell.
    static void PlaceInCell(ZyControl& control, const ZyRect& cell);

protected:
    /// Adds a control and leaves its placement as it is but for the default margins.
    void Attach(ZyControl& control);
    /// The room between two controls, which is also the room behind the layout. An empty layout has none.
    int GetSpacing() const;
    int GetSpacing(const ZyStyle& style) const;

    static void SetExtent(ZyControl& control, ZyAxis axis, int extent);

private:
    void Erase(const ZyControl& control);

    std::vector<ZyControl*> m_controls;
    int m_space = 0, m_unscaledSpace = 0;
    ZySize m_defaultBorder{-1, -1};
    bool m_staysInView = false;
};

/// Takes one item's part of the free space, so that the last one gets all that is left.
int ZyTakeShare(int weight, int& free, int& weights);
