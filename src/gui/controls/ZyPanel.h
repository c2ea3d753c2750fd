#pragma once

#include "gui/base/ZyControl.h"

/// Holds other controls, in a frame or without one. The keyboard passes it by.
class ZyPanel : public ZyControl
{
public:
    explicit ZyPanel(ZyString name = {}, bool hasFrame = true);
};

/// A panel that paints nothing: its children lie directly on what is below it.
class ZyContainer : public ZyPanel
{
public:
    explicit ZyContainer(ZyString name = {}) : ZyPanel(std::move(name), false) {}
};

/// Keeps room free in a layout, and never grows.
class ZySpacer final : public ZyContainer
{
public:
    ZySpacer(ZyString name, ZySize size);
};
