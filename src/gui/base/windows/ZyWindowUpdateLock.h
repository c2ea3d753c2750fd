#pragma once

#include "gui/base/windows/ZyWindow.h"

#include <utility>

/// While it lives, its window neither places nor paints controls: for many changes at once. Relayout shows them
/// afterwards.
class ZyWindowUpdateLock
{
public:
    explicit ZyWindowUpdateLock(ZyWindow& window)
        : m_window(window), m_wasDrawing(std::exchange(window.m_isDrawing, false))
    {}
    ~ZyWindowUpdateLock() { m_window.m_isDrawing = m_wasDrawing; }
    ZyWindowUpdateLock(const ZyWindowUpdateLock&) = delete;
    ZyWindowUpdateLock& operator=(const ZyWindowUpdateLock&) = delete;

private:
    ZyWindow& m_window;
    const bool m_wasDrawing;
};
