#pragma once

#include "io/values/ZyValueNumber.h"

/// A number that is always a multiple of a step. With a step of 0 it is any number.
class ZyValueStepDouble : public ZyValueNumber<double>
{
public:
    ZyValueStepDouble(ZyValueRef<double> variable, double minimum, double maximum, double step, ZyNumberText text = {})
        : ZyValueNumber(std::move(variable), minimum, maximum, std::move(text))
    {
        SetGrid(step);
        if (step > 0)
            SetIncrements(step, step * 10);
    }
};
