// What windows must do: every layout, shortcuts, the mouse and its pointers, timers, dialogs, popups, dropped files.

#include "core/text/ZyFormatter.h"
#include "core/threads/ZyThread.h"
#include "drawing/ZyDrawer.h"
#include "gallery/PageParts.h"
#include "gui/base/ZyControlInvalidator.h"
#include "gui/base/layouts/ZyLayoutCorner.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/layouts/ZyLayoutSwitch.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyBarMeter.h"
#include "gui/controls/ZyStatic.h"
#include "gui/edits/ZyEdit.h"

#include <atomic>
#include <cmath>

using namespace std::chrono_literals;

namespace
{
using Side = ZyLayoutSide::Side;

/// A dot that follows the mouse while its button is held, also outside of the pad.
class Pad final : public ZyControl
{
public:
    explicit Pad(ZyGalleryLog log) : ZyControl("Pad"), m_log(std::move(log)) { SetControlType(ZyControlType::Edit); }

    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }

protected:
    void Paint(ZyDrawer& drawer) override
    {
        drawer.FillCircle(m_dot, 5, drawer.GetStdColor(ZyStdColor::Highlight), ZyColorOp::Alphablend);
    }
    bool OnPress(const ZyMouseEvent& event) override { return OnDrag(event); }
    bool OnDrag(const ZyMouseEvent& event) override
    {
        if (event.IsLeft())
            m_dot = event.position;
        Invalidate();
        return event.IsLeft();
    }
    bool OnRelease(const ZyMouseEvent& event) override
    {
        if (OnDrag(event))
            m_log(ZyFormat("Pad dropped its dot at {0} {1}", m_dot.x, m_dot.y));
        return event.IsLeft();
    }
    bool OnWheel(const ZyWheelEvent& event) override
    {
        m_log(ZyFormat("Pad turned {0}", event.GetSteps()));
        return true;
    }
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::Cross; }

private:
    ZyGalleryLog m_log;
    ZyPoint m_dot{20, 20};
};

/// Counts tenths of a second.
class Clock final : public ZyStatic
{
public:
    explicit Clock(ZyGalleryLog log) : ZyStatic("Clock", "0.0 s", true), m_log(std::move(log)) { StartTimer(100ms); }

protected:
    void OnTimer() override
    {
        ++m_ticks;
        SetContentText(ZyFormat("{0}.{1} s", m_ticks / 10, m_ticks % 10));
        if (m_ticks % 10 == 0)
            m_log("Clock shows " + GetContent().GetText());
    }

private:
    ZyGalleryLog m_log;
    int m_ticks = 0;
};

/// A level that another thread changes a thousand times a second, as audio threads do.
class LiveLevel final : public ZyBarMeter::Range
{
public:
    explicit LiveLevel(ZyBarMeter& meter) : m_invalidator(meter) { m_feeder.Start(); }

    void Draw(const ZyBarMeter& meter, ZyDrawer& drawer) const override
    {
        meter.PaintBar(drawer, 0, m_level, drawer.GetStdColor(ZyStdColor::Green));
    }

private:
    void Feed(ZyThread& feeder)
    {
        for (double phase = 0; !feeder.Wait(1ms); phase += 0.002)
        {
            m_level = 0.5 + 0.5 * std::sin(phase);
            m_invalidator.InvalidateAll();
        }
    }

    std::atomic<double> m_level = 0;
    ZyControlInvalidator m_invalidator;
    ZyThread m_feeder{[this](ZyThread& feeder) { Feed(feeder); }};
};

/// Shows one of the mouse pointers.
class Pointer final : public ZyStatic
{
public:
    Pointer(const char* name, ZyStdCursor cursor) : ZyStatic(name, name, true), m_cursor(cursor) {}

protected:
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return m_cursor; }

private:
    ZyStdCursor m_cursor;
};

/// Names the files that are dropped on it.
class DropTarget final : public ZyStatic
{
public:
    explicit DropTarget(ZyGalleryLog log) : ZyStatic("Files", "Drop files here", true), m_log(std::move(log))
    {
        SetControlType(ZyControlType::Edit);
        SetAcceptsFiles(true);
    }

protected:
    bool OnDropFiles(const std::vector<ZyString>& paths) override
    {
        for (const ZyString& path : paths)
        {
            m_log("Files got " + path);
            SetContentText(path);
        }
        return true;
    }

private:
    ZyGalleryLog m_log;
};

ZyButton& MakeButton(ZyControl& parent, const char* name, const ZyGalleryLog& log)
{
    return LogClicks(parent.AddChild<ZyButton>(name, name), log);
}

ZyButton& AddButton(ZyControl& parent, const char* name, const ZyGalleryLog& log)
{
    return LogClicks(ZyAddToLayout<ZyButton>(parent, name, name), log);
}

ZyEdit& AddEdit(ZyControl& parent, const char* name, const ZyGalleryLog& log)
{
    auto& edit = ZyAddToLayout<ZyEdit>(parent, name);
    edit.OnNotify.Connect(edit, [&edit, log] { log(edit.GetName() + " holds \"" + edit.GetText() + "\""); });
    return edit;
}

void AskInDialog(ZyControl& owner, const ZyGalleryLog& log)
{
    ZyWindow dialog("Question", ZyWindow::Kind::Dialog);
    dialog.SetCaption("Keep the changes?");
    ZyBeginRow(dialog);
    AddEdit(dialog, "Reason", log);
    ZyBeginRow(dialog);
    AddButton(dialog, "Yes", log).SetModalValue(ZyModalValue::Yes);
    AddButton(dialog, "No", log).SetModalValue(ZyModalValue::No);
    log(ZyFormat("Dialog answered {0}", static_cast<int>(dialog.ShowModal(&owner))));
}

void OpenPopup(ZyControl& button, const ZyGalleryLog& log)
{
    ZyWindow popup("Popup", ZyWindow::Kind::Popup);
    popup.SetSavesState(false);
    popup.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    int answer = 10;
    for (const char* name : {"Cut", "Copy", "Paste"})
        AddButton(popup, name, log).SetModalValue(ZyModalValue{answer++});
    popup.MoveToFitScreen(button.ToScreen({0, button.GetSize().y}));
    log(ZyFormat("Menu answered {0}", static_cast<int>(popup.ShowModal(&button))));
}

void AddTopRow(ZyControl& page, const ZyGalleryLog& log)
{
    ZyBeginRow(page);
    for (const char* name : {"One", "Two", "Three"})
        AddButton(page, name, log);
    ZyButton &dialog = AddButton(page, "Dialog", log), &menu = AddButton(page, "Menu", log);
    dialog.OnClick.Connect(dialog, [&dialog, log] { AskInDialog(dialog, log); });
    menu.OnClick.Connect(menu, [&menu, log] { OpenPopup(menu, log); });
    AddEdit(page, "Edit", log).GetPlacement().ratio.x = 300;
    page.OnKeyboardShortcut.Connect({'S', ZySystemEvent::Control}, page, [log] { log("Ctrl+S"); });
}

void AddStatus(ZyControl& page, const ZyGalleryLog& log)
{
    page.AddLayout<ZyLayoutSide>(Side::Bottom);
    ZyAddToLayout<Clock>(page, log);
    auto& meter = ZyAddToLayout<ZyBarMeter>(page, "Meter");
    meter.GetPlacement().ratio.x = 500;
    meter.SetSegmentPitch(6);
    meter.AddRange<LiveLevel>(meter);
}

void AddPointers(ZyControl& page)
{
    using enum ZyStdCursor;
    constexpr std::pair<const char*, ZyStdCursor> pointers[] = {
        {"Arrow", Arrow}, {"Wait", Wait}, {"Cross", Cross},    {"Text", IBeam},    {"Link", Link},    {"No", No},
        {"Move", Move},   {"Size", Size}, {"Height", ArrowUD}, {"Width", ArrowLR}, {"Hidden", Hollow}};
    page.AddLayout<ZyLayoutSide>(Side::Left);
    for (const auto& [name, cursor] : pointers)
        ZyAddToLayout<Pointer>(page, name, cursor);
}

void AddGrid(ZyControl& panel, const ZyGalleryLog& log)
{
    auto& grid = panel.AddLayout<ZyLayoutGrid>(3);
    grid.SetVerticalFill(true);
    const auto add = [&](const char* name, int columns, ZySize ratio) {
        ZyPlacement& placement = AddButton(panel, name, log).GetPlacement();
        placement.columns = columns;
        placement.ratio = ratio;
        grid.SkipCells(columns - 1);
    };
    add("1:1", 1, {100, 100});
    add("2:1", 1, {200, 100});
    add("fixed", 1, {0, 100});
    grid.AppendRow();
    add("two columns", 2, {100, 200});
    add("tall", 1, {0, 200});
    grid.AppendRow();
    grid.SkipCells();
    add("behind a gap", 2, {100, 100});
}

void AddCorners(ZyControl& panel, const ZyGalleryLog& log)
{
    using enum ZyLayoutCorner::Corner;
    auto& frame = panel.AddLayout<ZyLayoutCorner>();
    frame.SetCorner(LeftTop, MakeButton(panel, "left top", log));
    frame.SetCorner(RightTop, MakeButton(panel, "right top", log));
    frame.SetCorner(LeftBottom, MakeButton(panel, "left bottom", log));
    frame.SetCorner(RightBottom, MakeButton(panel, "right bottom", log));
    frame.GetTop().AddControl(MakeButton(panel, "top", log));
    frame.GetBottom().AddControl(MakeButton(panel, "bottom", log));
    panel.AddLayout<ZyLayoutOccupyBorder>(ZySize{8, 4}, ZySize{8, 4});
    panel.SetOverlayControl(&MakeButton(panel, "centre", log));
}

/// Each page hides itself when it is clicked, so that the next one shows.
void AddPages(ZyControl& panel, const ZyGalleryLog& log)
{
    panel.AddLayout<ZyLayoutSwitch>();
    std::vector<ZyButton*> pages;
    for (const char* name : {"first page", "second page", "third page"})
        pages.push_back(&AddButton(panel, name, log));
    for (std::size_t index = 0; index < pages.size(); ++index)
    {
        ZyButton& page = *pages[index];
        page.Show(index == 0);
        page.OnClick.Connect(page, [&page, next = ZyWeakPointer(pages[(index + 1) % pages.size()])] {
            if (next)
                next->Show(true);
            page.Show(false);
        });
    }
}

void AddMouseTargets(ZyControl& panel, const ZyGalleryLog& log)
{
    panel.AddLayout<ZyLayoutClient>(ZyAxis::X);
    ZyAddToLayout<Pad>(panel, log).SetMinimalClientSize({100, 60});
    ZyAddToLayout<DropTarget>(panel, log);
}
} // namespace

void FillWindowsPage(ZyControl& page, const ZyGalleryLog& log)
{
    AddTopRow(page, log);
    AddStatus(page, log);
    AddPointers(page);
    page.AddLayout<ZyLayoutClient>(ZyAxis::X);
    AddGrid(AddTitledPanel(page, "Grid"), log);
    auto& column = ZyAddToLayout<ZyContainer>(page);
    column.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    AddCorners(AddTitledPanel(column, "Corners"), log);
    AddPages(AddTitledPanel(column, "Pages"), log);
    AddMouseTargets(AddTitledPanel(column, "Mouse"), log);
}
