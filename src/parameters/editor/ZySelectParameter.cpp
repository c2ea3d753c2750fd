#include "parameters/editor/ZySelectParameter.h"

#include "core/text/ZyTranslate.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyStringListBoxWithTreeWindow.h"
#include "gui/lists/ZyTreeControl.h"
#include "parameters/ZyParameterList.h"

std::optional<int> ZySelectParameter(const ZyParameterList& parameters, int current, ZyControl* owner)
{
    ZyStringListBoxWithTreeWindow window("ParameterSelector", ZyTranslate("Select parameter"), ZyTranslate("Global"));
    window.SetMinimalClientSize({480, 300});
    ZyStringListBoxWithTree& list = window.GetEntries();

    for (int index = 0; index < parameters.GetCountWithTemporary(); ++index)
    {
        std::vector<ZyString> path = parameters.GetID(index).SplitByString(u" - ");
        std::erase(path, ZyString());
        list.AddEntry(path, index);
    }
    list.Refresh();
    if (ZyTreeControlItem& root = *list.GetTree().GetRoot(); !root.IsOpen())
        list.GetTree().ToggleItemOpen(root);
    if (!parameters.GetID(current).IsEmpty())
        list.SetCurrentByKey(current);
    // Who has no parameter yet begins with the groups.
    list.GetCurrentKey() ? list.GetShownList().SetFocus() : list.GetTree().SetFocus();
    if (window.ShowModal(owner) != ZyModalValue::Ok || !list.GetCurrentKey())
        return std::nullopt;
    return static_cast<int>(*list.GetCurrentKey());
}
