#pragma once

#include "core/text/ZyFormatter.h"
#include "support/Counter.h"
#include "support/TestDesktop.h"
#include "support/XmlItems.h"

inline ZyPoint GetCentre(const ZyRect& rect) { return {(rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2}; }

/// Shows a list or a tree with room for exactly five rows of 20 pixels.
template <typename View>
View& ShowFiveRows(TestDesktop& ui)
{
    auto& view = ui.window.AddChild<View>("view");
    view.SetItemHeight(20);
    view.SetMinimalVisibleRows(5);
    view.SetMinimalClientSize({200, 0});
    ui.window.SetOverlayControl(&view);
    ui.Open();
    return view;
}
