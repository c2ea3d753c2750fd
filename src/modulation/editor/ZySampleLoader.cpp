#include "modulation/editor/ZySampleLoader.h"

#include "core/text/ZyTranslate.h"
#include "dialogs/ZyFileDialog.h"
#include "samples/ZySampleFiles.h"

std::optional<ZyString> ZySampleLoader::AskForPath(const ZyString& title)
{
    const ZyFileRequest request{
        .name = "AudioFileAnalysis", .title = title, .filters = {{ZyTranslate("Audio files"), {"flac", "mp3", "wav"}}}};
    return ZyFileDialog::AskForPath(request, &m_owner);
}

void ZySampleLoader::Load(const ZyString& path, Take take, bool showsFailure)
{
    const auto sample = std::make_shared<ZySampleBuffer>();
    const auto read = [sample, path](const std::stop_token& stop) { *sample = ZyLoadAudioFile(path, stop); };
    m_isLoading = true;
    m_worker.Start(read, m_owner, [=, this, &owner = m_owner](const std::optional<ZyString>& failure) {
        m_isLoading = false;
        if (failure && showsFailure)
            owner.ShowError(*failure);
        else
            take(path, failure ? nullptr : sample);
    });
}
