#pragma once

#include "drawing/ZyBitmap.h"
#include "graphs/ZyGraph.h"
#include "graphs/ZyRenderWaveform.h"

#include <span>
#include <vector>

/// The waveform of a sound, mostly behind other graphs. The picture is kept until the view or the size changes.
class ZyAudioImageGraph final : public ZyGraph
{
public:
    using Channels = std::vector<std::span<const float>>;

    /// The samples must outlive the graph, or the next call. Call it again when they have changed.
    void SetSource(Channels channels);

    bool isVertical = false; ///< Time runs upwards.
    bool isUnipolar = false; ///< The plot shows values from 0 on, not from -1.
    ZyWaveformScale scale = ZyWaveformScale::Linear;

    void Prepare(ZyGraphEditor&) override { m_picture.Clear(); }
    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;

private:
    void Render(const ZyGraphEditor& editor, const ZyDrawer& drawer);

    Channels m_channels;
    ZyBitmap m_picture;
};
