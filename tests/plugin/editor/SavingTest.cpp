#include "core/files/ZyFile.h"
#include "help/ZyManual.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/editor/Frame.h"
#include "support/SyncCounter.h"

namespace fs = std::filesystem;

namespace
{
/// A user whose windows keep their places.
struct SettledUser : User
{
    SettledUser() { ZyWindowSystem::Get().SetStateFolder(state); }
    ~SettledUser() { ZyWindowSystem::Get().SetStateFolder({}); }

    const ZyString state = ZyFile::FromNative(GetPath("state"));
};

/// How often the function waits for the disk.
template <typename Function>
int CountSyncs(Function function)
{
    const int before = syncCount;
    function();
    return syncCount - before;
}

using Times = std::map<fs::path, fs::file_time_type>;

/// Of all files, and of the folders, which notice each new name.
Times GetTimes(const fs::path& folder)
{
    Times times;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        times.emplace(entry.path(), entry.last_write_time());
    return times;
}
} // namespace

GUI_TEST(EditorSaving, OnlyWhatIsPreciousWaitsForTheDisk)
{
    SettledUser user;
    Frame frame;
    ZyWindow& settings = user.Choose(frame, SettingsRow);
    EXPECT_EQ(CountSyncs([&] { settings.Close(); }), 0);
    EXPECT_EQ(CountSyncs([&] { ZyWriteManualInto(*frame.window, user.state); }), 0);
    EXPECT_TRUE(fs::exists(user.GetPath("state/Settings.winstate")));
    EXPECT_TRUE(fs::exists(user.GetPath("state/images/Test.png")));
    EXPECT_GT(CountSyncs([] { ZyPluginSettings::SetSurround(true); }), 0);
}

GUI_TEST(EditorSaving, WhatIsThereAlreadyIsNotWrittenAgain)
{
    SettledUser user;
    Frame frame;
    const auto saveAll = [&] {
        user.Choose(frame, SettingsRow).Close();
        ZyWriteManualInto(*frame.window, user.state);
        ZyPluginSettings::SetSurround(true);
    };
    saveAll();
    const Times before = GetTimes(user.GetPath(""));
    EXPECT_EQ(CountSyncs(saveAll), 0);
    for (const auto& [path, time] : GetTimes(user.GetPath("")))
        EXPECT_TRUE(before.contains(path) && before.at(path) == time) << path;
}
