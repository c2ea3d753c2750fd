#include "presets/ZyPresetStepper.h"

ZyPresetStepper::ZyPresetStepper(ZyPresetManager& manager, ZyPresetManager::Load load)
    : m_errand("ZyPresetManager::StepPreset", [this, &manager, load = std::move(load)] {
          if (const int steps = TakeSteps())
              manager.StepPreset(steps, load);
      })
{}

void ZyPresetStepper::Request(int step) noexcept
{
    if (step == 0)
        return;
    m_steps += step;
    m_errand.Request();
}
