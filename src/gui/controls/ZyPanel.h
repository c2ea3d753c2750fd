#pragma once

#include "gui/base/ZyControl.h"

/// Holds other controls, in a frame or without one. The keyboard passes it by.
class ZyPanel : public ZyControl
{
public:
    explicit ZyPanel(ZyString name = {}, bool hasFrame = true);
};

/// A panel that paints nothing: its children lie directly on what is below it, and their help counts as its parent's.
class ZyContainer : public ZyPanel
{
public:
    explicit ZyContainer(ZyString name = {});
};

/// Keeps room free in a layout, and never grows.
class ZySpacer final : public ZyPanel
{
public:
    ZySpacer(ZyString name, ZySize size);
};
