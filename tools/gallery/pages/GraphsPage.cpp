/*
 * Shows two graph editors, one above the other: a bar graph of eight values, and a generated sound
 * with a vertical line that can be moved. Each editor owns its data together with the graphs and
 * axis renderers that display it, and its constructor connects them through pointers, a span and
 * lambdas that refer to the editor itself. An editor must therefore stay where it was created, and
 * its data must not be replaced by a copy elsewhere. Changes reach the log through the graphs'
 * OnChange, which is connected before the graph is added.
 */
#include "core/text/ZyFormatter.h"
#include "gallery/Pages.h"
#include "graphs/ZyAudioImageGraph.h"
#include "graphs/ZyBarGraph.h"
#include "graphs/ZyGraphEditor.h"
#include "graphs/ZyLineGraphVertical.h"
#include "gui/base/layouts/ZyLayoutClient.h"

#include <array>

namespace
{
class StepEditor final : public ZyGraphEditor
{
public:
    explicit StepEditor(const ZyGalleryLog& log) : ZyGraphEditor("steps")
    {
        m_steps.BuildLabels(0, static_cast<int>(m_values.size()), 1);
        m_percents.BuildLabels(-100, 100, 50);
        // One unit on this axis for each value, so eight values give a range from 0 to 8.
        SetAxis(ZyAxis::X, {.range = {0, static_cast<double>(m_values.size())},
                            .getText = [](double step) { return ZyFormat("{0;.2}", step); },
                            .renderer = &m_steps});
        // The values run from -1 to 1, while the labels built above for this axis run from -100 to
        // 100 in steps of 50.
        SetAxis(ZyAxis::Y, {.range = {-1, 1}, .renderer = &m_percents});
        // Hands out a view of m_values and no copy, so the graph works on the editor's own
        // numbers.
        m_bars.getValues = [this] { return std::span<float>(m_values); };
        m_bars.range = {-1, 1};
        m_bars.OnChange.Connect(*this, [log](const ZyOnItemParams<int>& bar) { log(ZyFormat("bar {0}", bar.item)); });
        AddGraph(m_bars);
    }

private:
    std::array<float, 8> m_values{1, 0.5f, -0.3f, 0.8f, 0, -1, 0.25f, 0.6f};
    ZyAxisRendererIntegers m_steps;
    ZyAxisRendererPercents m_percents;
    ZyBarGraph m_bars;
};

class SoundEditor final : public ZyGraphEditor
{
public:
    explicit SoundEditor(const ZyGalleryLog& log) : ZyGraphEditor("sound"), m_samples(8'000)
    {
        // One second of sound: 8000 samples, each 1/8000 s after the last. A sine of 900 radians
        // per second is about 143 Hz, and the decay leaves exp(-4), about 2 percent, at the end.
        for (float time = 0; float& sample : m_samples)
        {
            sample = std::sin(time * 900) * std::exp(time * -4);
            time += 1 / 8'000.0f;
        }
        SetSecondaryAxis(ZyGraphAxis{.range = {-1, 1}});
        SetShowsReadout(true);
        // The line gets the address of m_mark, and the handler below reads the moved position from
        // that same variable.
        m_line.SetValue(&m_mark);
        m_line.isEmphasized = true;
        m_line.OnChange.Connect(*this, [this, log] { log("mark " + GetXText(m_mark)); });
        m_image.SetSource({m_samples});
        m_image.opacity = 0.5f;
        AddGraph(m_line);
        AddGraph(m_image);
    }

private:
    std::vector<float> m_samples;
    double m_mark = 0.3;
    ZyLineGraphVertical m_line;
    ZyAudioImageGraph m_image;
};
} // namespace

void FillGraphsPage(ZyControl& page, const ZyGalleryLog& log)
{
    page.SetMinimalClientSize({640, 420});
    auto& column = page.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    column.AddControl(page.AddChild<StepEditor>(log));
    column.AddControl(page.AddChild<SoundEditor>(log));
}
