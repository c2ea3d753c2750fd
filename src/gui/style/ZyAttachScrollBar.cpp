#include "gui/style/ZyAttachScrollBar.h"

#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyScrollBar.h"

namespace
{
constexpr const char* name = "windowscrollbar";

ZyScrollBar* FindScrollBar(const ZyWindow& window)
{
    for (const auto& child : window.GetChildren())
        if (child->GetName() == name)
            return static_cast<ZyScrollBar*>(child.get());
    return nullptr;
}

ZyScrollBar& AddScrollBar(ZyWindow& window)
{
    auto& bar = window.AddChild<ZyScrollBar>(name);
    bar.SetFloating(true);
    bar.SetStoresState(false);
    bar.OnNotify.Connect(window, [&window, &bar] { window.ScrollContentTo(bar.GetScrollPosition()); });
    return bar;
}
} // namespace

void ZyAttachScrollBar(ZyWindow& window)
{
    const ZyRect view = window.GetContentView();
    ZyScrollBar* bar = FindScrollBar(window);
    if (view.IsEmpty())
    {
        if (bar)
            window.RemoveChild(*bar);
        return;
    }
    if (!bar)
        bar = &AddScrollBar(window);
    bar->ApplyDefaultSize();
    bar->SetPosition({view.x2 + 1 + window.GetStyle().GetMetric(ZyStyleMetric::DefLayoutSpace), view.y1});
    bar->SetSize({bar->GetSize().x, view.GetHeight()});
    bar->SetRange(0, window.GetContentHeight() - 1, window.GetScrollPosition(), view.GetHeight());
    bar->SetIncrease(window.GetStyle().ScaleY(16));
}
