#include "parameters/ZyAutomationAdapter.h"

#include "core/ZyRandom.h"

void ZyAutomationAdapter::Randomize(double amount)
{
    for (int entry = 0; entry < GetEntryCount(); entry++)
    {
        const double random = ZyRandomSeed::Draw() / 65535.0;
        SetNormalizedValue(entry, amount >= 1 ? random : GetNormalizedValue(entry) + (random * 2 - 1) * amount);
    }
}
