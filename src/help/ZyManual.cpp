#include "help/ZyManual.h"

#include "core/files/ZyFile.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "help/ZyManualPictures.h"
#include "help/ZyManualSections.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyMemoryStream.h"
#include "io/ZySaveFile.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXMLEntities.h"
#include "io/desktop/ZyLoadDocumentation.h"

namespace
{
constexpr const char* kindsIntroduction =
    "<p>Here we will discuss the general properties of all application controls. As a most important rule you should "
    "note, that you can always use any question mark button or F1 key with mouse cursor at a specified control to get "
    "detailed information about what it does and how to use it. If the F1 key does not work, it is possible that some "
    "other application is using it, so please try holding Ctrl, Alt, Shift or any combination.</p>";

struct WaitCursorScope
{
    WaitCursorScope() { ZyWindowSystem::Get().SetGlobalCursor(ZyStdCursor::Wait); }
    ~WaitCursorScope() { ZyWindowSystem::Get().SetGlobalCursor(std::nullopt); }
};

/// The editor, whichever of its dialogs the control is in. It bears the name of the product.
const ZyWindow& GetMainWindow(const ZyControl& control)
{
    const ZyWindow* window = control.GetWindow();
    while (window->GetOwner())
        window = window->GetOwner();
    return *window;
}

/// Copies a developer's file as it is, if there is one.
void Insert(ZyStream& page, const ZyString& folder, const ZyString& name)
{
    const ZyString path = ZyFile::CombinePath(folder, "GENDOC_" + name + ".txt");
    if (!folder.IsEmpty() && ZyFile::GetFileSize(path))
        ZyStdFileStream(path, ZyStdFileStream::Mode::Read).CopyTo(page);
}

void WriteHead(ZyStream& page, const ZyString& title)
{
    page.WriteLine(R"(<!DOCTYPE HTML PUBLIC "-//W3C//DTD HTML 4.01 Transitional//EN">)");
    page.WriteLine(R"(<?xml version="1.0" encoding="utf-8"?><html xmlns="http://www.w3.org/1999/xhtml">)");
    page.WriteLine("<head>");
    // Browsers heed this one, not the XML declaration.
    page.WriteLine(R"(<meta http-equiv="Content-Type" content="text/html; charset=utf-8" />)");
    page.WriteLine("<title>" + ZyEscapeText(title) + "</title>");
    page.WriteLine(ZyLoadDocumentation("DTAGS"));
    page.WriteLine(R"(<link rel="stylesheet" href="styles.css" type="text/css" />)");
    page.WriteLine("</head>");
}

void WriteKinds(ZyStream& page, const ZyManualSections& sections)
{
    page.WriteLine("\n\n\n\n<br /><h1>Control specification</h1><br />\n");
    page.WriteLine(ZyTranslate(kindsIntroduction));
    for (const auto& [name, text] : sections.GetKinds())
        page.WriteLine(text + "\n\n");
}

void WriteBody(ZyStream& page, const ZyControl& control, const ZyManualSections& sections)
{
    const ZyString inserts = ZyConfigurationFile::ForAllPlugins().Load().GetAttribute("DocumentationInserts");
    page.WriteLine("<body>");
    Insert(page, inserts, "INTRO");
    page.WriteLine(ZyLoadDocumentation("DBEGIN"));
    if (ZyManualSections::IsPluginEditor(control))
        page.WriteLine(ZyLoadDocumentation("DBEGINMAIN"));
    page.WriteString(sections.GetText());
    for (const char* name : {"MIDI", "1", "2", "3", "4", "5", "6", "7", "8", "9"})
        Insert(page, inserts, name);
    if (sections.ExplainsKinds())
        WriteKinds(page, sections);
    page.WriteLine(ZyLoadDocumentation("DEND"));
    Insert(page, inserts, "OUTRO");
    page.WriteLine("</body>");
}
} // namespace

void ZyGenerateDocumentation(const ZyControl& control, const ZyString& path)
{
    ZyMemoryStream page;
    ZyManualPictures pictures(path);
    const ZyManualSections sections(control, pictures);
    WriteHead(page, GetMainWindow(control).GetName());
    WriteBody(page, control, sections);
    pictures.Write();
    ZySaveFile(path, page.GetData(), ZyDurability::Replaceable);
}

ZyString ZyGetManualName(const ZyControl& control)
{
    ZyString name = control.GetName();
    name.Replace(u"Tarvelon ", u"");
    return ZyFile::MakeFileName(name);
}

ZyString ZyWriteManualInto(const ZyControl& control, const ZyString& folder)
{
    ZyFile::CreatePath(folder);
    const ZyString path = ZyFile::CombinePath(folder, ZyGetManualName(control) + "_documentation.htm");
    ZyGenerateDocumentation(control, path);
    return path;
}

void ZySaveWindowSnapshot(ZyControl& control)
{
    const WaitCursorScope waitCursor;
    const ZyString base = ZyFile::GetSystemPath(ZySystemFolder::Home) + "/" + ZyGetManualName(GetMainWindow(control));
    ZyString path;
    for (int number = 0; path.IsEmpty() || ZyFile::Exists(path); ++number)
        path = base + ZyString::FromInteger(number, 10, 2, u'0') + ".png";
    control.GetWindow()->CaptureImage().SavePNG(path);
}
