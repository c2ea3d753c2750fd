/*
 * Blends the rows of many tracks into one bitmap that works as a ring and is drawn in two pieces.
 * An update has the tracks fetch and place their spectra, moves the common clock to the foremost
 * one, marks the rows that this changed as stale and blends as many of those as its allowance
 * permits. m_states is indexed by the same places as the bitmap, so the two must be resized
 * together. Update does nothing before the first Draw.
 */
#include "analyzer/editor/ZySonogramGraph.h"

#include "analyzer/ZySpectralAnalyzer.h"
#include "core/ZyMultiversion.h"
#include "core/ZyWrap.h"
#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"

#include <ranges>
#include <utility>

namespace
{
/// A row of translucent pixels, to which layers are added from the lowest one up.
class Layers
{
public:
    explicit Layers(std::size_t width) : m_red(width), m_green(width), m_blue(width), m_alpha(width) {}

    void Add(std::span<const float> levels, ZyColor color)
    {
        const float opacity = color.alpha / 255.0f;
        Cover(m_red, levels, opacity, color.red);
        Cover(m_green, levels, opacity, color.green);
        Cover(m_blue, levels, opacity, color.blue);
        Cover(m_alpha, levels, opacity, 255);
    }

    /// False when all are transparent.
    bool Write(ZyColor* pixels) const
    {
        bool hasAny = false;
        for (std::size_t i = 0; i < m_alpha.size(); ++i)
        {
            // A red of 200 at level 0.5 and full opacity leaves 100 in m_red and 127.5 in m_alpha;
            // the scale of 2 brings back 200. The lower limit avoids dividing by 0 where no layer
            // has covered the pixel.
            const float scale = 255 / std::max(m_alpha[i], 0.001f); // The channels are multiplied by alpha so far.
            pixels[i] = {ToByte(m_blue[i] * scale), ToByte(m_green[i] * scale), ToByte(m_red[i] * scale),
                         ToByte(m_alpha[i])};
            hasAny |= pixels[i].alpha != 0;
        }
        return hasAny;
    }

private:
    static std::uint8_t ToByte(float value) { return static_cast<std::uint8_t>(static_cast<int>(value + 0.5f)); }

    ZY_MULTIVERSION static void Cover(std::span<float> channel, std::span<const float> levels, float opacity,
                                      float value)
    {
        for (std::size_t i = 0; i < channel.size(); ++i)
            channel[i] += (value - channel[i]) * (levels[i] * opacity);
    }

    std::vector<float> m_red, m_green, m_blue, m_alpha;
};
} // namespace

void ZySonogramGraph::FollowTracks(const ZyWatchedTracks& tracks)
{
    tracks.Match(m_tracks, [this](const ZyWatchedTracks::Entry& watched) {
        return Track{watched, std::make_unique<ZySonogramTrack>(watched->track, m_now)};
    });
    std::vector<std::pair<int, ZyColor>> shown;
    // Hidden tracks are left out here, but Update goes on collecting their rows, so they can be
    // shown again with their past.
    for (const Track& track : m_tracks)
        if (track.watched->isShown)
            shown.emplace_back(track.watched->track->number, track.watched->look.color);
    if (std::exchange(m_shown, shown) != shown)
        MarkAllStale();
}

void ZySonogramGraph::Update(const ZyTracksGraphFrame& frame)
{
    if (!m_wasDrawn) // Following many tracks takes much memory, which a host that opens the editor needn't wait for.
        return;
    if (std::exchange(m_settings, frame.settings.curve) != frame.settings.curve)
        MarkAllStale();
    // Deharmonize acts on blocks as they arrive, so a change of it leaves earlier rows alone and
    // marks none as stale.
    for (const Track& track : m_tracks)
        track.history->Fetch(frame.settings.deharmonize);

    // Asked before blending: a picture that has just become empty must be drawn once more to
    // vanish.
    const bool wasEmpty = IsEmpty();
    constexpr double usualSampleRate = 44'100;
    AdvanceClock(ZySpectralAnalyzer::GetSpectraPerSecond(frame.sampleRate > 0 ? frame.sampleRate : usualSampleRate));
    if (std::ranges::none_of(m_states, &RowState::isStale))
        return;
    BlendStaleRows();
    if (!wasEmpty || !IsEmpty())
        Invalidate();
}

void ZySonogramGraph::AdvanceClock(double rowsPerSecond)
{
    // Place measures from the last update how far a track is behind; m_now itself grows within the
    // loop.
    const double before = m_now;
    const std::int64_t firstNew = m_endRow;
    std::int64_t firstStale = firstNew;
    for (const Track& track : m_tracks)
    {
        firstStale = std::min(firstStale, track.history->Place(before, rowsPerSecond, m_clockStart));
        m_now = std::max(m_now, track.history->GetReach());
    }
    m_endRow = ZySonogramTrack::ToRow(m_now);
    // Needs the final m_now, hence a second loop: all tracks must end at the same row.
    for (const Track& track : m_tracks)
    {
        track.history->Advance(m_now, rowsPerSecond);
        track.history->Keep(m_states.size());
    }
    MarkStale(firstStale);

    // Until their turn comes, new rows must not show the old ones whose places they take.
    for (std::int64_t row = std::max(firstNew, GetFirstRow()); row < m_endRow; ++row)
        std::fill_n(m_picture.GetRow(GetPlace(row)), m_picture.GetWidth(), ZyColor());
}

void ZySonogramGraph::Prepare(ZyGraphEditor& editor)
{
    const ZyRect& plot = editor.GetPlotRect();
    const ZySize size = plot.IsEmpty() ? ZySize{0, 0} : ZySize{plot.GetWidth(), plot.GetHeight()};
    // Before the base class prepares, so that columns it may report as changed mark rows of the
    // new picture.
    if (size != m_picture.GetSize())
        Resize(size);
    ZyTracksGraph::Prepare(editor);
}

/// The newest rows stay, stretched to the new width until they are blended again.
void ZySonogramGraph::Resize(ZySize size)
{
    ZyBitmap picture(size);
    std::vector<RowState> states(static_cast<std::size_t>(size.y));
    for (std::int64_t row = std::max(GetFirstRow(), m_endRow - size.y); row < m_endRow; ++row)
    {
        const ZyColor* const from = m_picture.GetRow(GetPlace(row));
        ZyColor* const to = picture.GetRow(ZyWrap(row, size.y));
        for (int x = 0; x < size.x; ++x)
            to[x] = from[x * m_picture.GetWidth() / size.x];
        // A row's place depends on the height: from 100 to 150 rows, row 220 moves from place 20
        // to 70, and its state goes along.
        states[static_cast<std::size_t>(ZyWrap(row, size.y))] = GetState(row);
    }
    m_picture = std::move(picture);
    m_states = std::move(states);
}

void ZySonogramGraph::MarkStale(std::int64_t firstRow)
{
    for (std::int64_t row = std::max(firstRow, GetFirstRow()); row < m_endRow; ++row)
        GetState(row).isStale = true;
}

void ZySonogramGraph::BlendStaleRows()
{
    int allowance = 3'000; // Rows of single tracks: a few milliseconds.
    // Rows left over stay stale for the next update. With 10 tracks sounding, 300 rows are done in
    // one; silent rows cost nothing.
    for (std::int64_t row = m_endRow - 1; row >= GetFirstRow() && allowance > 0; --row)
        if (GetState(row).isStale)
            allowance -= BlendRow(row);
}

/// Returns how many tracks sounded in it.
int ZySonogramGraph::BlendRow(std::int64_t row)
{
    Layers layers(GetColumns().GetCount());
    std::vector<float> levels;
    int count = 0;
    // From the last track to the first, which ends up on top.
    for (const Track& track : m_tracks | std::views::reverse)
    {
        const ZySonogramRow* const spectrum = track.watched->isShown ? track.history->FindRow(row) : nullptr;
        if (!spectrum)
            continue;
        ZyCurve heights = spectrum->GetLogarithms();
        ZyTurnIntoHeights(heights, m_settings);
        GetColumns().Read(heights, levels);
        layers.Add(levels, track.watched->look.color);
        ++count;
    }
    // Also writes when no track sounded, as that clears what the place showed before.
    GetState(row) = {.isStale = false, .isEmpty = !layers.Write(m_picture.GetRow(GetPlace(row)))};
    return count;
}

bool ZySonogramGraph::IsEmpty() const { return std::ranges::all_of(m_states, &RowState::isEmpty); }

int ZySonogramGraph::GetPlace(std::int64_t row) const { return ZyWrap(row, m_picture.GetHeight()); }

void ZySonogramGraph::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    m_wasDrawn = true;
    const ZyRect& plot = editor.GetPlotRect();
    const int oldest = GetPlace(GetFirstRow());
    // With a height of 100 and m_endRow 230, the oldest row 130 is at place 30: places 30 to 99
    // fill the upper 70 lines, places 0 to 29 the lower 30.
    const int seam = plot.y2 + 1 - oldest; // Where the ring begins again.
    drawer.BitBlt({plot.x1, plot.y1, plot.x2, seam - 1}, m_picture, {0, oldest}, 255, ZyColorOp::Alphablend);
    drawer.BitBlt({plot.x1, seam, plot.x2, plot.y2}, m_picture, {0, 0}, 255, ZyColorOp::Alphablend);
}
