#pragma once

#include "core/text/ZyString.h"

#include <array>
#include <mutex>
#include <optional>
#include <stop_token>

/// How far long work has come, in levels: a whole run of one level is a step of 1 in the level above it.
///
/// Any thread may use it. After Cancel each report throws "Processing has been cancelled.".
class ZyProgress
{
public:
    static constexpr int mostLevels = 4;

    /// What a window shows of it.
    struct Report
    {
        std::array<double, mostLevels> values{}; ///< With the share of the deeper levels.
        std::array<std::optional<ZyString>, mostLevels> newStatus;
        ZyString customStatistics;
        bool hasRestarted = false; ///< A level began anew.
    };

    /// All levels have the same range. The value is that of level 0.
    ZyProgress(double minimum, double maximum, double value);

    /// Limited to the range. The deeper levels begin anew.
    void SetValue(double value, int level = 0);
    void AddValue(double step, int level = 0);
    void SetStatus(ZyString text, int level = 0); ///< The line above a level's bar.
    void SetCustomStatistics(ZyString text);      ///< Stands beside the times, and may have several lines.
    void CheckCancelled() const;

    void Cancel() { m_stop.request_stop(); }
    bool IsCancelled() const { return m_stop.stop_requested(); }
    std::stop_token GetStopToken() const { return m_stop.get_token(); } ///< For calls that wait.

    /// What is new is reported once.
    Report TakeReport(int levelCount);

private:
    void ChangeValue(double value, int level);

    const double m_minimum, m_maximum;
    std::stop_source m_stop;
    std::mutex m_mutex;
    Report m_state; ///< Its values are each level's own.
};
