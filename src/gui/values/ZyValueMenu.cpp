/*
 * Builds the pop-up that offers the items of a value. ZyCreateValueMenu collects the texts and
 * asks ZyFindItemColumns how they split into families. If there are columns, it builds a window of
 * buttons and measures it; without columns, or when that window exceeds the screen, it builds a
 * plain list. Both menus hand the item's index to the same function.
 */
#include "gui/values/ZyValueMenu.h"

#include "core/text/ZyCharFilter.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "io/values/ZyValue.h"

#include <algorithm>

namespace
{
constexpr std::size_t leastItemCount = 20;
constexpr int leastFamilySize = 5;

/// The first word, if it begins with a letter.
ZyString GetFamily(const ZyString& item)
{
    // The test for an empty text must come first, as item[0] needs a character.
    if (item.IsEmpty() || !ZyAccepts(ZyCharFilter::LettersFilter, item[0]))
        return {};
    // "Sine 1" gives "Sine"; a text without a space is its own family.
    return item.Mid(0, item.Find(u" ").value_or(ZyString::toEnd));
}

bool JoinsPrevious(const ZyStringList& families, std::size_t index)
{
    // Needs an index of at least 1. Two items without a family do not join each other.
    return !families[index].IsEmpty() && families[index] == families[index - 1];
}

bool HasLargeFamily(const ZyStringList& families)
{
    // Counts the current run of equal families and starts again at 1 when it breaks: four "Sine"
    // followed by one "Saw" are not enough. The loop ends as soon as a run reaches five.
    int size = 1;
    for (std::size_t index = 1; index < families.size() && size < leastFamilySize; ++index)
        size = JoinsPrevious(families, index) ? size + 1 : 1;
    return size >= leastFamilySize;
}

std::unique_ptr<ZyWindow> CreatePlainMenu(ZyControl& control, const ZyStringList& items, const ZyValue& value,
                                          const std::function<void(int)>& choose)
{
    auto menu = std::make_unique<ZyMenu>();
    if (const int columnCount = value.GetSecondaryCount(); columnCount > 0)
        menu->GetList().SetColumnCount(columnCount);
    for (int index = 0; const ZyString& text : items)
    {
        // The index and the function are captured by value, because the handler runs long after
        // this call has returned.
        menu->AddItem(ZyContentData(text), index).OnNotify.Connect(control, [=] { choose(index); });
        ++index;
    }
    menu->GetList().SetCurrentIndex(value.GetItem());
    return menu;
}

std::unique_ptr<ZyWindow> CreateGroupedMenu(ZyControl& control, const ZyStringList& items,
                                            const std::vector<std::size_t>& columns, int current,
                                            const std::function<void(int)>& choose)
{
    auto menu = std::make_unique<ZyWindow>(control.GetName() + "Menu", ZyWindow::Kind::Popup);
    ZyLayout* column = nullptr;
    for (std::size_t item = 0; item < items.size(); ++item)
    {
        // The search needs the columns in ascending order, and the first must be 0, or the first
        // button would find no column to go into. ZyFindItemColumns returns them that way.
        if (std::ranges::binary_search(columns, item))
            column = &menu->AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left);
        const auto index = static_cast<int>(item);
        auto& button = menu->AddChild<ZyButton>(ZyString::FromInteger(index), items[item]);
        button.SetModalValue(ZyModalValue::Ok);
        button.OnClick.Connect(control, [=] { choose(index); });
        column->AddControl(button);
        if (index == current)
            button.SetFocus();
    }
    if (const ZyWindow* owner = control.GetWindow())
        menu->SetStyle(owner->GetOwnStyle());
    // The style must be set before this and the size read after it: FitsOnScreen relies on the
    // finished layout.
    menu->UpdateWindowLayout();
    menu->MoveToFitScreen(control.ToScreen(control.GetMousePosition()));
    return menu;
}

bool FitsOnScreen(const ZyWindow& menu)
{
    const ZyRect screen = menu.GetWorkArea();
    return menu.GetSize().x <= screen.GetWidth() && menu.GetSize().y <= screen.GetHeight();
}
} // namespace

std::vector<std::size_t> ZyFindItemColumns(const ZyStringList& items)
{
    // Created at full size, since the transform below overwrites elements and adds none.
    ZyStringList families(items.size());
    std::ranges::transform(items, families.begin(), GetFamily);
    if (items.size() < leastItemCount || !HasLargeFamily(families))
        return {};

    // Items without a family share a column, but the very first one stands alone.
    std::vector<std::size_t> starts{0};
    // Set while the current column may take no further single word. Where the list is long enough,
    // the beginning "Off", "Noise", "Hum", "Sine 1", "Sine 2", "Saw 1", "Saw 2" starts columns at
    // 0, 1, 3 and 5: "Hum" joins "Noise", as nothing has closed that column yet.
    bool isColumnTaken = true;
    for (std::size_t index = 1; index < items.size(); ++index)
    {
        const bool beginsFamily = index + 1 < items.size() && families[index] == families[index + 1];
        if (JoinsPrevious(families, index))
            isColumnTaken = true;
        else if (isColumnTaken || beginsFamily)
        {
            starts.push_back(index);
            isColumnTaken = false;
        }
    }
    return starts;
}

std::unique_ptr<ZyWindow> ZyCreateValueMenu(ZyControl& control, const ZyValue& value, std::function<void(int)> choose)
{
    ZyStringList items;
    for (int index = 0; index < value.GetItemCount(); ++index)
        items.push_back(value.GetItemText(index));
    // A grouped menu that does not fit is destroyed at the end of this statement. Its handlers
    // hold copies of the function, so the plain menu can still use it.
    if (const std::vector<std::size_t> columns = ZyFindItemColumns(items); !columns.empty())
        if (auto menu = CreateGroupedMenu(control, items, columns, value.GetItem(), choose); FitsOnScreen(*menu))
            return menu;
    return CreatePlainMenu(control, items, value, choose);
}
