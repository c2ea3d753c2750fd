#pragma once

#include "core/threads/ZyThread.h"
#include "gallery/Pages.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyControlInvalidator.h"

#include <atomic>
#include <functional>

// Small controls that each show one thing that windows must do. What happens to them, they write into a log.

class ZyGalleryControl : public ZyControl
{
public:
    ZyGalleryControl(ZyString name, ZyControlType type, ZyGalleryLog log);

    ZySize ComputeMinimalSize() override;
    void Paint(ZyDrawer& drawer) override { PaintText(drawer, m_text); }

    void SetText(ZyString text);
    const ZyString& GetText() const { return m_text; }

protected:
    void PaintText(ZyDrawer& drawer, const ZyString& text) const;
    void Log(const ZyString& what) const { m_log(GetName() + " " + what); }

private:
    ZyString m_text;
    ZyGalleryLog m_log;
};

/// Clicked by the mouse, the space bar or Enter.
class ZyGalleryButton final : public ZyGalleryControl
{
public:
    ZyGalleryButton(ZyString name, ZyGalleryLog log, std::function<void()> action = {});

protected:
    bool OnKeyDown(const ZyKeyEvent& event) override;
    bool OnKeyUp(const ZyKeyEvent& event) override;

private:
    void Click();

    std::function<void()> m_action;
};

/// One line of text that is typed at its end. Ctrl+C copies it, Ctrl+V adds what was copied, Ctrl+X takes it out.
class ZyGalleryEdit final : public ZyGalleryControl
{
public:
    ZyGalleryEdit(ZyString name, ZyGalleryLog log);

    void Paint(ZyDrawer& drawer) override;

protected:
    bool OnKeyDown(const ZyKeyEvent& event) override;
    bool OnCharacter(const ZyCharacterEvent& event) override;
    void OnFocusGained() override;
    void OnFocusLost() override { StopTimer(); }
    void OnTimer() override;
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::IBeam; }

private:
    void Change(ZyString text);

    bool m_isCaretVisible = false;
};

/// A dot that follows the mouse while a button is held, also outside of the pad.
class ZyGalleryPad final : public ZyGalleryControl
{
public:
    ZyGalleryPad(ZyString name, ZyGalleryLog log);

    void Paint(ZyDrawer& drawer) override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }

protected:
    bool OnPress(const ZyMouseEvent& event) override { return OnDrag(event); }
    bool OnDrag(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    bool OnWheel(const ZyWheelEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::Cross; }

private:
    ZyPoint m_dot{20, 20};
};

/// Counts tenths of a second.
class ZyGalleryClock final : public ZyGalleryControl
{
public:
    ZyGalleryClock(ZyString name, ZyGalleryLog log);

protected:
    void OnTimer() override;

private:
    int m_ticks = 0;
};

/// A level that another thread changes a thousand times a second, as audio threads do.
class ZyGalleryMeter final : public ZyGalleryControl
{
public:
    ZyGalleryMeter(ZyString name, ZyGalleryLog log);

    void Paint(ZyDrawer& drawer) override;

private:
    void Feed(ZyThread& feeder);

    std::atomic<float> m_level{0};
    ZyControlInvalidator m_invalidator{*this};
    ZyThread m_feeder{[this](ZyThread& feeder) { Feed(feeder); }};
};

/// Shows one of the mouse pointers.
class ZyGalleryPointer final : public ZyGalleryControl
{
public:
    ZyGalleryPointer(ZyString name, ZyStdCursor cursor, ZyGalleryLog log);

protected:
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return m_cursor; }

private:
    ZyStdCursor m_cursor;
};

/// Names the files that are dropped on it.
class ZyGalleryDropTarget final : public ZyGalleryControl
{
public:
    ZyGalleryDropTarget(ZyString name, ZyGalleryLog log);

protected:
    bool OnDropFiles(const std::vector<ZyString>& paths) override;
};
