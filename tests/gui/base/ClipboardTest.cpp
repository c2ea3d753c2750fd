#include "gui/base/ZyClipboard.h"

#include "core/ZyException.h"
#include "support/MemoryDesktop.h"

namespace
{

GUI_TEST(Clipboard, PastesTextsAndDocumentsAsTheyWereCopied)
{
    const MemoryDesktop desktop;
    EXPECT_EQ(ZyClipboard::GetText(), "");
    ZyClipboard::SetText("Grüße\n");
    EXPECT_EQ(ZyClipboard::GetText(), "Grüße\n");
    ZyClipboard::SetText(u"\uFEFFThe start of a file");
    EXPECT_EQ(ZyClipboard::GetText(), "The start of a file") << "No stored name could hold the mark.";

    ZyXMLItem settings("settings");
    settings.SetAttribute("name", "<ä>");
    ZyClipboard::SetItem("ZyQuorlith settings", settings);
    EXPECT_EQ(ZyClipboard::GetItem("ZyQuorlith settings").GetAttribute("name"), "<ä>");
    EXPECT_EQ(ZyClipboard::GetText(), "");
}

GUI_TEST(Clipboard, CopyingNothingKeepsWhatItHolds)
{
    const MemoryDesktop desktop;
    const std::string bytes("a\0\xFF", 3);
    ZyClipboard::SetData("bytes", bytes);
    ZyClipboard::SetText("");
    EXPECT_EQ(ZyClipboard::GetData("bytes"), bytes);
}

GUI_TEST(Clipboard, TellsWhatItCannotPaste)
{
    const MemoryDesktop desktop;
    try
    {
        ZyClipboard::GetItem("ZyQuorlith settings");
        FAIL();
    }
    catch (const ZyException& error)
    {
        EXPECT_EQ(error.GetMessage(), "No data present in clipboard. ");
    }
    desktop.desktop->WriteClipboard("ZyQuorlith settings", "no document");
    EXPECT_THROW(ZyClipboard::GetItem("ZyQuorlith settings"), ZyException);
}

} // namespace
