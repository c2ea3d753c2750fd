// Any changes to a style's definition give a style that can be measured and painted with, or are refused.
//
// Random bytes would hardly get past the compressed index, so the input is a list of edits of the embedded style.

#include "core/ZyException.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/StyleDraft.h"
#include "gui/style/ZyTexturedStyle.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"

namespace
{
constexpr const char* values[] = {"",   "0",   "1",    "-1",         "2",           "7",       "-40",  "300",   "0.01",
                                  "99", "nan", "1e30", "2147483647", "-2147483648", "Pattern", "Copy", "button"};
constexpr const char* names[] = {"hcorner",        "vcorner",
                                 "minw",           "fill",
                                 "hfill",          "op",
                                 "cornersize",     "Gradient",
                                 "width",          "height",
                                 "bordersize",     "enablevaluebutton",
                                 "contentoffsetx", "rectangleborderx",
                                 "centertext",     "backgroundundercaption",
                                 "changecontrast", "changesaturation",
                                 "ResizeX",        "ResizeY",
                                 "invert",         "spacebetweenchars"};

/// Two bytes choose an element, one an attribute and one its value.
void Edit(ZyXMLItem& root, std::span<const std::uint8_t, 4> edit)
{
    // Listed anew for each edit, as an earlier one may have removed elements. The two bytes form a
    // number up to 65535: 1 and 4 give 260, which picks element 60 of 100.
    const std::vector<ZyXMLItem*> elements = ListElements(root);
    ZyXMLItem& element = *elements[(edit[0] * 256u + edit[1]) % elements.size()];
    const auto& own = element.GetAttributes();
    // Below 128 an attribute that the element already has is chosen, otherwise one from the table,
    // which may add an attribute where it does not belong.
    const ZyString name =
        edit[2] < 128 && !own.empty() ? own[edit[2] % own.size()].name : names[edit[2] % std::size(names)];
    // 255 removes the element with all below it. The root has no parent and loses an attribute
    // instead, as with 250 to 254. Lower bytes pick a value: 20 % 17 is 3 and gives "-1".
    if (edit[3] == 255 && element.GetParent())
        element.GetParent()->RemoveSubItem(element);
    else if (edit[3] >= 250)
        element.RemoveAttribute(name);
    else
        element.SetAttribute(name, values[edit[3] % std::size(values)]);
}

void PaintEveryType(ZyStyle& style)
{
    ZyWindow window;
    window.SetStyle(&style);
    window.SetSavesState(false);
    window.SetCaption("Title");
    window.GetMeasuring().countsFreeChildren = false;
    window.SetSize({200, 100});
    // Includes MenuBar; a type placed behind it would not be painted.
    for (int type = 0; type <= static_cast<int>(ZyControlType::MenuBar); ++type)
    {
        Dummy& control = window.AddChild<Dummy>(static_cast<ZyControlType>(type), ZySize{90, 50});
        control.SetCaption("Title", static_cast<ZyCaptionType>(type % 4));
        control.SetFloating(true);
        // The divisors vary the states from type to type: type 6 has the first three set and the
        // last one clear.
        control.state = {true, type % 2 == 0, type % 3 == 0, type % 5 == 0};
        control.span = {0.2, 0.7, true};
        control.thumb = {5, 30};
    }
    window.ShowModeless(nullptr);
    window.CaptureImage();
}

void TryStyle(std::span<const std::uint8_t> edits)
{
    ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
    StyleDraft draft;
    // At most 200 bytes are used, which makes 50 edits. One to three bytes left over are ignored.
    for (edits = edits.first(std::min<std::size_t>(edits.size(), 200)); edits.size() >= 4; edits = edits.subspan(4))
        Edit(draft.root, edits.first<4>());
    // Declared outside of the try block so that the style lives on for painting. Only building it
    // may be refused; a ZyException while painting is not caught here.
    std::optional<ZyTexturedStyle> style;
    try
    {
        style.emplace(draft.Write());
    }
    catch (const ZyException&)
    {
        return;
    }
    PaintEveryType(*style);
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    // Desktop, style and window are all created and destroyed within this one call on the GUI
    // thread.
    ZyGuiThread::Call([&] { TryStyle({data, size}); });
    return 0;
}
