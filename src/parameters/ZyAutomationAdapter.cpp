#include "parameters/ZyAutomationAdapter.h"

#include "core/ZyRandom.h"

void ZyAutomationAdapter::Randomize(double amount)
{
    for (int entry = 0; entry < GetEntryCount(); ++entry)
    {
        const double random = ZyRandomSeed::DrawShare();
        SetNormalizedValue(entry, amount >= 1 ? random : GetNormalizedValue(entry) + (random * 2 - 1) * amount);
    }
}
