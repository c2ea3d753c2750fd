#include "presets/ZyPresetStepper.h"

#include "presets/ZyPresetManager.h"

ZyPresetStepper::ZyPresetStepper(ZyPresetManager& manager)
    : m_errand("ZyPresetManager::StepPreset", [this, &manager] {
          if (const int steps = TakeSteps())
              manager.StepPreset(steps);
      })
{}

void ZyPresetStepper::Request(int step) noexcept
{
    if (step == 0)
        return;
    m_steps += step;
    m_errand.Request();
}
