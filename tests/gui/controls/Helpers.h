#pragma once

#include "gui/base/layouts/ZyLayoutSide.h"
#include "io/ZyXMLItem.h"
#include "support/TestDesktop.h"

#include <gmock/gmock.h>

/// Counts how often an event is fired.
struct Counter : ZyEventTarget
{
    template <typename Params>
    explicit Counter(ZyEvent<Params>& event)
    {
        event.Connect(*this, [this](const Params&) { ++count; });
    }

    int count = 0;
};

inline ZyXMLItem MakeItem(std::vector<ZyAttribute> attributes)
{
    ZyXMLItem item("control");
    item.SetAttributes(std::move(attributes));
    return item;
}

/// What a control stores, as "a=1 b=2 ".
inline std::string GetStored(const ZyControl& control)
{
    ZyXMLItem item("state");
    control.StoreState(item);
    std::string text;
    for (const auto& [name, value] : item.GetAttributes())
        text += name.ToUTF8() + "=" + value.ToUTF8() + " ";
    return text;
}

/// A child in a row of its own.
template <typename T, typename... Arguments>
T& AddRow(ZyControl& parent, Arguments&&... arguments)
{
    T& control = parent.AddChild<T>(std::forward<Arguments>(arguments)...);
    parent.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(control);
    return control;
}

/// Opens the window with one control of the given size.
template <typename T, typename... Arguments>
T& ShowSized(TestDesktop& ui, ZySize size, Arguments&&... arguments)
{
    T& control = ui.window.AddChild<T>(std::forward<Arguments>(arguments)...);
    control.SetSize(size);
    ui.Open();
    return control;
}

/// Reads pixels of a control as it is now, in its own coordinates.
class Snapshot
{
public:
    explicit Snapshot(const ZyControl& control)
        : m_picture(control.GetWindow()->CaptureImage()), m_origin(control.GetWindowPosition())
    {}

    ZyColor operator()(int x, int y) const { return m_picture.GetRow(m_origin.y + y)[m_origin.x + x]; }

private:
    ZyBitmap m_picture;
    ZyPoint m_origin;
};
