#pragma once

#include "analyzer/ZyTrack.h"

#include <deque>
#include <memory>

/// One spectrum of a sonogram, in a byte for each point: 256 steps from its lowest level to its highest.
class ZySonogramRow
{
public:
    explicit ZySonogramRow(const ZyCurve& logarithms);

    ZyCurve GetLogarithms() const;

private:
    float m_lowest, m_step;
    std::array<std::uint8_t, std::tuple_size_v<ZyCurve>> m_steps;
};

/// What one track has played, row by row. Rows are numbered by a time that all tracks of a sonogram have in common: it
/// shows how far the foremost track has come.
///
/// Each update first has all tracks place what they have played since, then lets all advance to the furthest. Belongs
/// to the GUI thread.
class ZySonogramTrack
{
public:
    /// Begins at that time, in rows.
    ZySonogramTrack(std::shared_ptr<ZyTrack> track, double now);
    ZySonogramTrack(const ZySonogramTrack&) = delete;
    ZySonogramTrack& operator=(const ZySonogramTrack&) = delete;

    /// The row in which a time lies.
    static std::int64_t ToRow(double time);

    /// Takes in the blocks that the track has published since the first call.
    void Fetch(double deharmonize);
    /// Turns them into rows. They take the place of those that the track has only repeated. `now` is the time of the
    /// last update, and `clockStart` that at which the tracks' clocks showed 0: the first track whose clock leaps, as
    /// when the song starts, moves it. Returns the first row that is new or different.
    std::int64_t Place(double now, double rowsPerSecond, double& clockStart);
    /// The time at which they end.
    double GetReach() const { return m_reach; }
    /// A track that is behind repeats its last row, for a second at most.
    void Advance(double now, double rowsPerSecond);
    /// Forgets all but the newest rows.
    void Keep(std::size_t rowCount);

    /// Null for silence.
    const ZySonogramRow* FindRow(std::int64_t number) const;

private:
    using Row = std::shared_ptr<const ZySonogramRow>;
    struct Block
    {
        Row row;
        double end; ///< Seconds on the track's clock.
        double length;
    };

    void AddBlock(const ZySpectrumLevels& levels);
    void FillUntil(std::int64_t end, const Row& row);

    std::shared_ptr<ZyTrack> m_track;
    double m_deharmonize = 0;
    std::vector<Block> m_blocks; ///< That are no rows yet.
    Row m_newest;
    double m_reach;
    std::deque<Row> m_rows;
    std::int64_t m_end; ///< The number after that of the last row.
    std::shared_ptr<const void> m_following;
};
