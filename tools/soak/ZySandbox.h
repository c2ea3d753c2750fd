#pragma once

#include "support/TemporaryFolder.h"

/// Keeps random input from doing harm: the file dialog deletes and renames, and menus open the web.
///
/// Whoever has entered can write only to a scratch home, finds no program but an xdg-open that does nothing, and has
/// a web service on this machine that never answers.
class ZySandbox
{
public:
    ZySandbox();
    ~ZySandbox();

    /// Returns a copy that can be read from inside, and that a new build doesn't replace.
    std::filesystem::path Keep(const std::filesystem::path& file) const;

    /// For good, so call it in a child process, before that has threads. What lies in the given folder can still be
    /// read. It tries to break out, and throws std::runtime_error when it succeeds.
    void Enter(const std::filesystem::path& readable = {}) const;

    /// From inside: puts back the settings and files with which the home began.
    void Furnish() const;

    // Nobody shall wait for the web service for minutes.
    void HangUp() const; ///< Ends its connections.
    void RefuseCalls();  ///< Before anybody enters: there is none, at an address that is the same each time.

private:
    void ProveWalls() const;

    TemporaryFolder m_folder;
    const std::filesystem::path m_home = m_folder.GetPath() / "home", m_outside = m_folder.GetPath() / "outside";
    int m_service;
};
