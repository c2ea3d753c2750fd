#pragma once

#include "gui/style/editor/ZyStyleWindow.h"

/// The style window for those who make styles: the main colours, and buttons to load and save the whole definition.
class ZyBaseStyleConfiguration final : public ZyStyleWindow
{
public:
    explicit ZyBaseStyleConfiguration(ZyBaseStyle& style);

    // Both ask for the file, and tell the user when they fail.

    void LoadDefinitionFile();
    void SaveDefinitionFile();

private:
    void LoadDefinition(const ZyString& path);
    std::optional<ZyString> AskForFile(bool isSaving, const ZyString& title);
};
