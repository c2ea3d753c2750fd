#pragma once

#include "gui/base/ZyControl.h"
#include "io/values/ZyValueRef.h"

#include <array>

class ZyButton;

/// A level as a row of segments, or as a column when the meter is at least as tall as it is wide.
///
/// The whole scale is dim; ranges light parts of it, later ones over earlier ones. They read their levels whenever the
/// meter is painted: the owner invalidates it when those have changed.
class ZyBarMeter final : public ZyControl
{
public:
    /// Something on the scale. It paints with PaintBar.
    class Range
    {
    public:
        virtual ~Range() = default;
        virtual void Draw(const ZyBarMeter& meter, ZyDrawer& drawer) const = 0;

        bool isEnabled = true;
    };

    /// Lights the segments between two levels, in a colour for each of three zones.
    class Range3Colors final : public Range
    {
    public:
        void Draw(const ZyBarMeter& meter, ZyDrawer& drawer) const override;

        ZyValueRef<double> from, to;
        std::array<double, 2> thresholds{1.0 / 3, 2.0 / 3}; ///< Where the second and the third zone begin.
        std::array<ZyStdColor, 3> colors{ZyStdColor::Shape, ZyStdColor::Shape, ZyStdColor::Red};
        std::array<ZyColor, 3> ownColors{}; ///< Each counts in place of the style's unless its alpha is 0.
    };

    enum class ButtonPlace
    {
        Right,
        Below
    };

    /// The scale runs from 0 to 1.
    explicit ZyBarMeter(ZyString name = {});

    /// A flat button for the level's number, whose clicks fire OnNotify. Its extent is its width at the right, and its
    /// height below. A meter has at most one.
    ZyButton& AddButton(ButtonPlace place, int extent, ZyStdFont font);
    ZyButton* GetButton() const { return m_button; }

    template <std::derived_from<Range> T = Range3Colors, typename... Arguments>
    T& AddRange(Arguments&&... arguments)
    {
        return static_cast<T&>(*m_ranges.emplace_back(std::make_unique<T>(std::forward<Arguments>(arguments)...)));
    }

    // With equal limits, or a pitch below 1, there is nothing to see.
    void SetScale(double minimum, double maximum);
    void SetSegmentPitch(int pixels); ///< Before the style scales it.

    /// For a level that has moved: has only the segments on its way painted again.
    void InvalidateBetween(double level, double otherLevel);
    /// Paints the segments from one level up to another.
    void PaintBar(ZyDrawer& drawer, double from, double to, ZyColor color) const;

    ZySize ComputeMinimalSize() override { return {10, 10}; }
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }

protected:
    void Paint(ZyDrawer& drawer) override;
    void OnStyleChanged() override;

private:
    ZyAxis GetDirection() const;
    int GetPitch() const { return ZyAt(m_pitch, GetDirection()); }
    int GetSegment(double level) const;
    ZyRect GetSegmentRect(int index) const; ///< With the gap behind it.
    void PaintSegmentOfRow(ZyDrawer& drawer, int index, ZyColor color, ZyColor contrast) const;
    void PaintSegmentOfColumn(ZyDrawer& drawer, int index, ZyColor color, ZyColor contrast) const;

    std::vector<std::unique_ptr<Range>> m_ranges;
    double m_minimum = 0, m_maximum = 1;
    int m_unscaledPitch = 2;
    ZySize m_pitch{2, 2}; ///< For a row and for a column.
    ZyButton* m_button = nullptr;
};
