#pragma once

#include "core/text/ZyFormatter.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"
#include "support/TestDesktop.h"

inline ZyPoint GetCentre(const ZyRect& rect) { return {(rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2}; }

inline ZyXMLItem ParseXml(const std::string& text)
{
    auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(text)));
    ZyXMLItem item;
    item.Read(stream);
    return item;
}

/// Counts the calls of an event.
struct Counter : ZyEventTarget
{
    template <typename Params>
    explicit Counter(ZyEvent<Params>& event)
    {
        event.Connect(*this, [this](const Params&) { ++count; });
    }

    int Take() { return std::exchange(count, 0); }

    int count = 0;
};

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
