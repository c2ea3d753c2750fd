#pragma once

class ZyModule;

/// Creates and deletes the library object. Any thread but the GUI thread.
class ZyLibrary
{
public:
    /// Creates the library object unless it is there. It goes with the last ZyInstanceHold or with the library itself.
    static ZyModule& InitializeOnce();

    /// The library object, or null when there is none.
    static ZyModule* GetModule() noexcept;
};

/// Keeps the library object alive. Every plug-in instance, of either format, has one as its first member.
///
/// The last to go ends the GUI thread and deletes the library object, so that the host may unload the library.
class ZyInstanceHold
{
public:
    ZyInstanceHold();
    ~ZyInstanceHold();
    ZyInstanceHold(const ZyInstanceHold&) = delete;
    ZyInstanceHold& operator=(const ZyInstanceHold&) = delete;
};
