#pragma once

#include "core/ZyRect.h"
#include "core/text/ZyString.h"
#include "graphs/ZyGraphMapping.h"
#include "gui/base/ZyAxis.h"

#include <optional>
#include <vector>

class ZyFont;

/// The labels of an axis that have room, and where they go.
struct ZyAxisLayout
{
    struct Line
    {
        double position; ///< 0 at the start of the whole axis, 1 at its end.
        double pixel;
    };
    struct Label : Line
    {
        ZyString text;
        ZyRect rect;
    };

    std::vector<Label> labels; ///< From the start of the axis on. In a zoomed view some lie outside.
    std::vector<Line> minorLines;
    bool hasOwnMinorLines = false; ///< Otherwise who draws a grid divides the steps between the labels evenly.
};

/// A list of labels for an axis, of which it chooses as many as fit.
class ZyAxisRenderer
{
public:
    void Clear()
    {
        m_labels.clear();
        m_keptLabel = 0;
        m_numbers.reset();
    }
    /// Where there is no room for all labels, every second one goes, and not single ones. 0 dB always stays, or the
    /// first where there is none.
    void SetKeepsStepsEven(bool keeps) { m_keepsStepsEven = keeps; }
    /// In ascending order, from 0 to 1. Labels at these two ends always show, and stay inside the axis.
    void AddLabel(ZyString text, double position) { m_labels.push_back({std::move(text), position, {}}); }

    /// Lays the labels out in a rectangle, from left to right or upwards. The view is the visible part of 0 to 1.
    ZyAxisLayout Render(const ZyFont& font, const ZyRect& rect, ZyAxis axis, ZyGraphRange view = {},
                        int gap = 10) const;

    /// What a label at any place from 0 to 1 would read. Only whole numbers tell what lies between them.
    std::optional<ZyString> GetTextAt(double position, int moreDecimals = 0) const;

protected:
    /// A line of the grid after the last label.
    void AddMinorLine(double position);
    /// Labels for whole numbers; the pattern formats them.
    void BuildNumbers(int from, int to, int step, const ZyString& pattern);
    /// Where every second label goes, this one stays.
    void KeepNewestLabel() { m_keptLabel = m_labels.size() - 1; }

private:
    struct Label
    {
        ZyString text;
        double position;
        std::vector<double> minorLines;
    };

    struct Numbers
    {
        ZyGraphRange range;
        ZyString pattern;
    };

    std::vector<Label> m_labels;
    std::optional<Numbers> m_numbers;
    std::size_t m_keptLabel = 0;
    bool m_keepsStepsEven = false;
    bool m_hasOwnMinorLines = false;
};

/// Levels: "-12 dB". Where the range holds 0 dB, that gets a label.
class ZyAxisRendererVolumedBValues final : public ZyAxisRenderer
{
public:
    void BuildLabels(double minLevel, double maxLevel, int step, bool withUnit = true);
};

/// Audible frequencies on a logarithmic axis: "20", "50", "100" and so on to "20k".
class ZyAxisRendererFrequencyLog final : public ZyAxisRenderer
{
public:
    /// The ends are decimal logarithms of Hz.
    explicit ZyAxisRendererFrequencyLog(ZyGraphRange logarithms);
};

class ZyAxisRendererPercents final : public ZyAxisRenderer
{
public:
    void BuildLabels(int from, int to, int step) { BuildNumbers(from, to, step, "{0}%"); }
};

class ZyAxisRendererIntegers final : public ZyAxisRenderer
{
public:
    void BuildLabels(int from, int to, int step) { BuildNumbers(from, to, step, "{0}"); }
};
