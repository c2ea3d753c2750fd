#pragma once

struct ZyMemoryFunctions;
class ZyModule;
class ZySynchronizer;

/// What another module of this framework hands over when it has loaded this one. It must outlive this one. Behind the
/// lock may follow the name by which it loaded this library, which nobody needs.
struct ZyLibraryArguments
{
    const ZyMemoryFunctions* memoryFunctions;
    ZySynchronizer* lock;
};

/// Creates and deletes the library object. Any thread but the GUI thread.
class ZyLibrary
{
public:
    /// Creates the library object unless it is there. It goes with the last ZyInstanceHold or with the library itself.
    static ZyModule& InitializeOnce();

    /// Creates the library object for another module, whose memory functions and lock are then shared. Once this
    /// library is in use it keeps its own. The object then stays as long as the library. Null after a failure.
    static ZyModule* ShakeHands(const ZyLibraryArguments& arguments) noexcept;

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
