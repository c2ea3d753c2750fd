#include "soak/ZySandbox.h"

#include <cstdint>
#include <fstream>
#include <stdexcept>
#include <utility>

#include <fcntl.h>
#include <grp.h>
#include <linux/landlock.h>
#include <netinet/in.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
void Require(bool isDone, const std::string& what)
{
    if (!isDone)
        throw std::runtime_error("No random input without a sandbox: " + what + ".");
}

int ListenOnFreePort()
{
    const int service = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    Require(bind(service, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 && listen(service, 64) == 0,
            "no port is free");
    return service;
}

constexpr int none = -1;

int GetPort(int service)
{
    constexpr int nobodysPort = 1;
    if (service == none)
        return nobodysPort;
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(service, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

/// Leaves the right to change files only at home, and to read them in few places more: to open a device may do
/// something. False where the kernel has no Landlock.
bool RestrictFiles(const fs::path& home, const fs::path& readable)
{
    const long version = syscall(SYS_landlock_create_ruleset, nullptr, 0, LANDLOCK_CREATE_RULESET_VERSION);
    if (version < 1)
        return false;
    constexpr std::uint64_t reading = LANDLOCK_ACCESS_FS_READ_FILE, firstRights = LANDLOCK_ACCESS_FS_REFER - 1;
    const std::uint64_t known = firstRights | (version > 1 ? LANDLOCK_ACCESS_FS_REFER : 0);
    landlock_ruleset_attr handled{};
    handled.handled_access_fs = known & ~(LANDLOCK_ACCESS_FS_EXECUTE | LANDLOCK_ACCESS_FS_READ_DIR);
    const auto rules = static_cast<int>(syscall(SYS_landlock_create_ruleset, &handled, sizeof handled, 0));
    const auto allow = [rules](const fs::path& path, std::uint64_t rights) {
        const landlock_path_beneath_attr rule{rights, open(path.c_str(), O_PATH | O_CLOEXEC)};
        syscall(SYS_landlock_add_rule, rules, LANDLOCK_RULE_PATH_BENEATH, &rule, 0);
        close(rule.parent_fd);
    };
    allow(home, handled.handled_access_fs);
    allow(home.parent_path(), reading);
    allow(fs::read_symlink("/proc/self/exe"), reading);
    for (const char* path : {"/usr", "/lib", "/etc", "/proc", "/sys/devices/system", "/var/cache/fontconfig"})
        allow(path, reading);
    if (!readable.empty())
        allow(readable, reading);
    Require(prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) == 0 && syscall(SYS_landlock_restrict_self, rules, 0) == 0,
            "Landlock refuses");
    close(rules);
    return true;
}

/// Root can become a user who owns nothing but this home.
void BecomeStranger(const fs::path& home)
{
    constexpr uid_t stranger = 65533; // Reserved, so that no account has it.
    Require(chown(home.c_str(), stranger, stranger) == 0 && setgroups(0, nullptr) == 0 && setgid(stranger) == 0 &&
                setuid(stranger) == 0,
            "the kernel has no Landlock, and only root can become another user");
    prctl(PR_SET_DUMPABLE, 1); // Or /proc/self would stay root's.
}
} // namespace

ZySandbox::ZySandbox() : m_service(ListenOnFreePort())
{
    fs::create_directory(m_home);
    fs::create_directory(m_outside);
    fs::create_symlink("/bin/true", m_outside / "xdg-open");
    std::ofstream(m_outside / "bait") << "bait";
}

ZySandbox::~ZySandbox() { close(m_service); }

fs::path ZySandbox::Keep(const fs::path& file) const
{
    const fs::path copy = m_folder.GetPath() / file.filename();
    fs::copy_file(file, copy);
    return copy;
}

void ZySandbox::Enter(const fs::path& readable) const
{
    if (!RestrictFiles(m_home, readable))
        BecomeStranger(m_home);
    for (const char* name : {"HOME", "TMPDIR", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
        setenv(name, m_home.c_str(), 1);
    setenv("PATH", m_outside.c_str(), 1);
    fs::current_path(m_home);
    ProveWalls();
    Furnish();
}

void ZySandbox::HangUp() const
{
    for (int caller; (caller = accept(m_service, nullptr, nullptr)) >= 0;)
        close(caller);
}

void ZySandbox::RefuseCalls() { close(std::exchange(m_service, none)); }

void ZySandbox::ProveWalls() const
{
    const fs::path bait = m_outside / "bait";
    std::error_code refusal;
    Require(fs::exists(bait), "the bait is out of sight");
    Require(!std::ofstream(bait, std::ios::app), "files outside can be written");
    Require(!std::ofstream(m_outside / "new"), "files outside can be made");
    Require(!fs::create_directory(m_outside / "folder", refusal), "folders outside can be made");
    Require(rename(bait.c_str(), (m_outside / "renamed").c_str()) != 0, "files outside can be renamed");
    Require(!fs::remove(bait, refusal), "files outside can be deleted");
}

/// Some windows need a setting or a preset list to open. The other files are the file dialog's toys.
void ZySandbox::Furnish() const
{
    fs::create_directory(m_home / "Tarvelon");
    std::ofstream(m_home / "Tarvelon/ZyPluginConfiguration.xml")
        << R"(<Configuration Surround="1" WebServiceSupportMail="nobody@soak.example" WebServiceHost="127.0.0.1:)"
        << GetPort(m_service) << R"("/>)";
    std::ofstream(m_home / "Tarvelon/ZyQuorlithVisualSettingspresets.xml") << "<ZyQuorlithVisualSettingspresets/>";
    for (const char* folder : {"Desktop", "Documentation", "Songs/First", "Songs/Second"})
    {
        fs::create_directories(m_home / folder);
        for (const char* name : {"Broken.zypresets", "Notes.htm"})
            std::ofstream(m_home / folder / name) << "<presets";
    }
}
