#include "gui/style/editor/ZyBaseStyleConfiguration.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyFileDialog.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/style/ZyBaseStyle.h"
#include "gui/style/ZyStyleFiles.h"
#include "io/ZyStdFileStream.h"

ZyBaseStyleConfiguration::ZyBaseStyleConfiguration(ZyBaseStyle& style) : ZyStyleWindow(style)
{
    AddMainColors(*this);
    ZyButtonRow row(*this);
    ZyButton& load = row.Add("loaddef", ZyTranslate("Load definition"), ZyModalValue::None);
    load.SetHelp(ZyTranslate("<name>Load definition button</name> loads style resource from a file."));
    load.OnClick.Connect(*this, [this] { LoadDefinitionFile(); });
    ZyButton& save = row.Add("savedef", ZyTranslate("Save definition"), ZyModalValue::None);
    save.SetHelp(ZyTranslate("<name>Save definition button</name> saves current style resource into a file."));
    save.OnClick.Connect(*this, [this] { SaveDefinitionFile(); });
    AddOkAndCancel(row);
}

std::optional<ZyString> ZyBaseStyleConfiguration::AskForFile(bool isSaving, const ZyString& title)
{
    return ZyFileDialog::AskForPath({.name = "BaseStyleLoadDialog",
                                     .isSaving = isSaving,
                                     .title = ZyTranslate(title),
                                     .filters = {{ZyTranslate("Style definition files"), {ZyStyleFiles::extension}}}},
                                    this);
}

void ZyBaseStyleConfiguration::LoadDefinitionFile()
try
{
    if (const auto path = AskForFile(false, "Load style definition"))
        LoadDefinition(*path);
}
catch (const ZyException& failure)
{
    ShowError(ZyTranslate("Error loading specified style definition.") + " " + failure.GetMessage());
}

void ZyBaseStyleConfiguration::LoadDefinition(const ZyString& path)
{
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
    m_edited.LoadResources(file);
    NoteChange();
}

void ZyBaseStyleConfiguration::SaveDefinitionFile()
try
{
    const auto path = AskForFile(true, "Save style definition");
    if (!path)
        return;
    ZyStdFileStream file(*path, ZyStdFileStream::Mode::Create);
    m_edited.SaveResources(file);
    file.Close();
}
catch (const ZyException& failure)
{
    ShowError(ZyTranslate("Error saving the style definition.") + " " + failure.GetMessage());
}
