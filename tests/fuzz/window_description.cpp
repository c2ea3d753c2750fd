// A description is refused and leaves its window empty, or gives one that can be shown and that takes its state back.
//
// Random bytes hardly make a document, so an input that doesn't begin with "<" is a list of edits of a gallery page.

#include "core/ZyException.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/xml/ZyXmlElements.h"
#include "gui/xml/ZyXmlLoader.h"
#include "platform/ZyErrorReport.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"
#include "support/XmlItems.h"

#include <cstdlib>
#include <iostream>
#include <mutex>

namespace
{
using Bytes = std::span<const std::uint8_t>;

constexpr const char* pages[] = {"Layouts", "Form", "Types", "Colors", "Files", "Editors"};
constexpr const char* flags[] = {"visible",      "enabled",          "overlaycontrol",        "clientlayout",
                                 "plastic",      "plasticadaptsize", "layoutsaveratio",       "collapsable",
                                 "collapsed",    "adaptsize",        "autodetectminimalsize", "vertical",
                                 "verticalfill", "multiline",        "multiselect",           "computecolumncount",
                                 "showroot",     "default",          "fitallbuttons"};
constexpr const char* numbers[] = {"posx",
                                   "sizex",
                                   "sizey",
                                   "minclientsizex",
                                   "minclientsizey",
                                   "layoutratiox",
                                   "layoutratioy",
                                   "layoutborderx",
                                   "layoutbordery",
                                   "layoutspace",
                                   "space",
                                   "columns",
                                   "rows",
                                   "hspan",
                                   "vspan",
                                   "columnspancount",
                                   "borderx",
                                   "itemheight",
                                   "minvisiblerows",
                                   "columncount",
                                   "selected",
                                   "cursorpos",
                                   "mmin",
                                   "mmax",
                                   "pagesize",
                                   "position",
                                   "min",
                                   "max",
                                   "step",
                                   "value",
                                   "caption"};
// These reach both ends of a 32-bit integer and go far beyond them, and any of them may meet any
// name in the list above.
constexpr const char* values[] = {"0",  "1",      "2",          "7",           "100",   "10000",
                                  "-1", "-10000", "2147483647", "-2147483648", "1e300", ""};

[[noreturn]] void Fail(const char* message)
{
    std::cerr << message << '\n';
    std::abort();
}

template <typename List>
auto& Pick(const List& list, std::uint8_t number)
{
    // The remainder lets any byte choose an entry, so no input is wasted: of six pages, 7 takes
    // the second. The list must not be empty, and the result refers into it.
    return list[number % std::size(list)];
}

/// The bytes choose what to do, an element, and two things to do it with.
void Edit(ZyXMLItem& root, std::span<const std::uint8_t, 4> edit)
{
    // Listed anew for each edit, since an earlier one may have added elements. The edit 3, 0, 1,
    // 1, for example, takes the first element and sets its second flag, "enabled", to 1.
    const std::vector<ZyXMLItem*> elements = ListElements(root);
    ZyXMLItem& element = *Pick(elements, edit[1]);
    ZyXMLItem copy;
    switch (edit[0] % 8)
    {
    case 0:
        // The source may be the element itself or one that contains it, so it is copied in full
        // before the tree grows.
        copy.CopyFrom(*Pick(elements, edit[2]));
        element.AddSubItem({}) = std::move(copy);
        return;
    case 1:
        // A layout gets the name of another layout, and any other element that of a control, so an
        // edit doesn't turn one kind into the other.
        return element.SetName(ZyFindXmlLayout(element.GetName()) ? Pick(ZyGetXmlLayouts(), edit[2]).name
                                                                  : Pick(ZyGetXmlControls(), edit[2]).name);
    case 2:
        return element.SetAttribute("controltype", zyControlTypeNames.GetName(edit[2] % zyControlTypeNames.GetCount()));
    // Two of the eight choices set a flag, and the three left for the default set a number, so
    // five edits in eight change such an attribute.
    case 3:
    case 4:
        return element.SetAttributeInt(Pick(flags, edit[2]), edit[3] % 2);
    default:
        return element.SetAttribute(Pick(numbers, edit[2]), Pick(values, edit[3]));
    }
}

// Tries the description on a window of its own, which is gone afterwards, so a trial leaves
// nothing to the next one.
bool IsAccepted(const ZyXMLItem& description)
{
    ZyWindow window;
    try
    {
        ZyXmlLoader::Load(window, description);
    }
    catch (const ZyException& failure)
    {
        // A refusal halfway must not leave half a page behind. If a child or a layout is still
        // there, the run ends with the loader's own message.
        if (!window.GetChildren().empty() || window.GetLastLayout())
            Fail(failure.what());
        return false;
    }
    return true;
}

// Expects a description that IsAccepted let through: nothing is caught here, so a refusal would
// end the run.
void Show(const ZyXMLItem& description)
{
    ZyWindow window;
    ZyXmlLoader::Load(window, description);
    window.UpdateWindowLayout();
    // Multiplied in 64 bits, because edits can ask for huge windows: 100000 by 100000 is already
    // too much for 32 bits.
    if (static_cast<std::int64_t>(window.GetSize().x) * window.GetSize().y <
        4'000'000) // Larger pictures only cost time.
    {
        window.ShowModeless(nullptr);
        window.CaptureImage();
    }

    // The state goes through a written document instead of straight back, so it must also survive
    // being written and read.
    ZyXMLItem state("state");
    ZyMemoryStream file;
    window.StoreState(state);
    ZyXML::Write(state, file);
    // Writing leaves the stream at its end, where there would be nothing to read.
    file.Seek(0);
    window.LoadState(ZyXML::Read(file));
}

void TryDocument(Bytes bytes)
{
    ZyXMLItem description;
    try
    {
        description = ReadXml(std::as_bytes(bytes));
    }
    catch (const ZyException&)
    {
        // Most such inputs are no documents, and being refused by the reader is a proper end for
        // them.
        return;
    }
    if (IsAccepted(description))
        Show(description);
}

/// An edit that is refused would hide all others, so it is taken back.
void TryEdits(Bytes bytes)
{
    ZyXMLItem description = ZyXML::ReadFile(ZyString(ZY_GALLERY_DESCRIPTIONS "/") + Pick(pages, bytes[0]) + ".xml");
    // The first byte has chosen the page. At most 50 bytes count, which leaves 49 for twelve edits
    // of four and one spare byte, and so bounds the windows that one input can build.
    for (Bytes edits = bytes.first(std::min<std::size_t>(bytes.size(), 50)).subspan(1); edits.size() >= 4;
         edits = edits.subspan(4))
    {
        ZyXMLItem edited;
        edited.CopyFrom(description);
        Edit(edited, edits.first<4>());
        // Accepted edits add up: each becomes the base of the next, while a refused one is dropped
        // with its copy.
        if (IsAccepted(edited))
            description = std::move(edited);
    }
    // Nothing is checked here, because each accepted edit has been tried. With no accepted edit
    // this is the page as it was read, so the pages themselves must load.
    Show(description);
}

void StartDesktop()
{
    // Any error report now ends the run, also one that the toolkit would survive. It comes first
    // so that it covers the two steps below.
    ZySetErrorSink(Fail);
    // Windows live in memory, so no display is needed.
    ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
    ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<ZyTexturedStyle>());
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    // The fuzzer calls this function many times in one process, but the desktop and style are set
    // only once.
    static std::once_flag once;
    ZyGuiThread::Call([&] {
        std::call_once(once, StartDesktop);
        // An empty input has no first byte to look at, and TryEdits needs one to choose its page.
        if (size > 0)
            data[0] == '<' ? TryDocument({data, size}) : TryEdits({data, size});
    });
    return 0;
}
