#include "plugin/ZyPresetController.h"

#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyController.h"

#include <utility>

bool ZyPresetController::Hears(int midiChannel, int midiController) const
{
    return enabled && (channel == 0 || channel == midiChannel) && controller == midiController;
}

int ZyPresetController::GetStep(double value)
{
    constexpr double third = 1 / 3.0;
    const double before = std::exchange(m_lastValue, value);
    if (before >= third && value < third)
        return -1;
    return before < 2 * third && value >= 2 * third ? 1 : 0;
}

void ZyPresetController::Store(ZyXMLItem& item) const
{
    ZyWriteUnless(0, item, "Enabled", enabled);
    ZyWriteUnless(0, item, "Controller", controller);
    ZyWriteUnless(0, item, "Channel", channel);
}

void ZyPresetController::Load(const ZyXMLItem& item)
{
    enabled = item.GetAttributeBool("Enabled");
    controller = ZyController::ReadController(item, 0);
    channel = ZyController::ReadChannel(item);
}
