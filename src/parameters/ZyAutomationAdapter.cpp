#include "parameters/ZyAutomationAdapter.h"

#include "core/ZyRandom.h"

#include <algorithm>

void ZyAutomationAdapter::Randomize(double amount)
{
    for (int entry = 0; entry < GetEntryCount(); ++entry)
    {
        const double random = ZyRandomSeed::DrawShare();
        const double moved = amount >= 1 ? random : GetNormalizedValue(entry) + (random * 2 - 1) * amount;
        SetNormalizedValue(entry, std::clamp(moved, 0.0, 1.0));
    }
}
