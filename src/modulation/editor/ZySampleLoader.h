#pragma once

#include "core/threads/ZyWorker.h"

class ZyControl;
class ZySampleBuffer;

/// Reads an audio file beside the GUI thread. The last member of the control that wants the samples.
class ZySampleLoader
{
public:
    /// Gets a sample that is not empty, or null if none can be read.
    using Take = std::function<void(const ZyString& path, std::shared_ptr<const ZySampleBuffer> sample)>;

    explicit ZySampleLoader(ZyControl& owner) : m_owner(owner) {}

    /// Lets the user choose the file. Nothing if they don't.
    std::optional<ZyString> AskForPath(const ZyString& title);
    /// When the file can't be read, the user is told, and nobody takes it.
    void Load(const ZyString& path, Take take) { Load(path, std::move(take), true); }
    /// For a path that settings name, whose file may be long gone.
    void LoadQuietly(const ZyString& path, Take take) { Load(path, std::move(take), false); }

    bool IsLoading() const { return m_isLoading; }

private:
    void Load(const ZyString& path, Take take, bool showsFailure);

    ZyControl& m_owner;
    bool m_isLoading = false;
    ZyWorker m_worker;
};
