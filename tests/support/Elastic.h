#pragma once

#include "gui/base/ZyControl.h"

/// A control that shows nothing, and asks for the room that a test tells it to.
struct Elastic : ZyControl
{
    using ZyControl::ZyControl;

    ZyVector2DT<bool> GetAdaptSize() const override { return grows; }
    ZySize ComputeMinimalSize() override { return least; }

    ZyVector2DT<bool> grows{true, true};
    ZySize least{0, 0};
};
