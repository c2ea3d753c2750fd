#pragma once

#include "support/TemporaryFolder.h"

/// Keeps random input from doing harm: the file dialog deletes and renames, and menus open the web.
///
/// Whoever has entered can write only to a scratch home, finds no program but an xdg-open that does nothing, and has
/// a web service on this machine that never answers.
class ZySandbox
{
public:
    explicit ZySandbox(const std::filesystem::path& library);
    ~ZySandbox();

    /// A copy, which a new build doesn't replace.
    std::filesystem::path GetLibrary() const { return m_folder.GetPath() / "ZyQuorlith.so"; }

    /// For good, so call it in a child process, before that has threads. It tries to break out, and throws
    /// std::runtime_error when it succeeds.
    void Enter() const;

    /// From inside: puts back the settings and files with which the home began.
    void Furnish() const;

    /// The web service ends its connections, so that nobody waits for it for minutes.
    void HangUp() const;

private:
    void ProveWalls() const;

    TemporaryFolder m_folder;
    const std::filesystem::path m_home = m_folder.GetPath() / "home", m_outside = m_folder.GetPath() / "outside";
    int m_service;
};
