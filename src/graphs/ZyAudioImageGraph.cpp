#include "graphs/ZyAudioImageGraph.h"

#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"
#include "raster/ZyImageFilters.h"

namespace
{
/// The samples from one share of the time to another, both included.
std::span<const float> GetPart(std::span<const float> samples, ZyGraphRange time)
{
    if (samples.empty())
        return samples;
    const auto count = static_cast<double>(samples.size());
    const auto getIndex = [&](double share) {
        return static_cast<std::size_t>(std::clamp(count * share, 0.0, count - 1));
    };
    return samples.subspan(getIndex(time.from), getIndex(time.to) - getIndex(time.from) + 1);
}
} // namespace

void ZyAudioImageGraph::SetSource(Channels channels)
{
    m_channels = std::move(channels);
    m_picture.Clear();
    Invalidate();
}

void ZyAudioImageGraph::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    if (m_channels.empty())
        return;
    if (m_picture.IsEmpty())
        Render(editor, drawer);
    const auto strength = static_cast<std::uint8_t>(std::clamp(opacity, 0.0f, 1.0f) * 255);
    drawer.BitBlt(editor.GetPlotRect(), m_picture, {0, 0}, strength, ZyColorOp::Alphablend);
}

void ZyAudioImageGraph::Render(const ZyGraphEditor& editor, const ZyDrawer& drawer)
{
    const ZyGraphRanges view = editor.GetView();
    const ZyGraphRange amplitudes{isUnipolar ? 0.0 : -1.0, 1};
    const ZyWaveformLook look{isVertical, amplitudes.GetPart(isVertical ? view.x : view.y), scale};
    m_picture.Create({editor.GetPlotRect().GetWidth(), editor.GetPlotRect().GetHeight()});
    for (std::size_t i = 0; i < m_channels.size(); ++i)
    {
        const ZyStdColor ofChannel = i % 2 == 0 ? ZyStdColor::Red : ZyStdColor::Blue;
        ZyRenderWaveform(m_picture, GetPart(m_channels[i], isVertical ? view.y : view.x), look,
                         m_channels.size() == 1 ? GetColor(drawer) : drawer.GetStdColor(ofChannel));
    }
    ZyRaster::Smooth(m_picture.GetView(), 0.2f);
}
