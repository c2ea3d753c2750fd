#pragma once

#include "gui/base/ZyControl.h"
#include "gui/values/ZyEndlessDrag.h"

class ZySignalGenerator;

/// Shows a generator's waveform. Whoever computes that anew calls Invalidate.
class ZySignalGeneratorViewer final : public ZyControl
{
public:
    /// Without a generator it shows a sine.
    explicit ZySignalGeneratorViewer(ZyString name = {}, std::shared_ptr<const ZySignalGenerator> generator = {});

    /// Lets the mouse shift a phase from -1 to 1, and then posts OnNotify. The phase must outlive the viewer.
    void BindPhase(double* phase) { m_phase = phase; }

    ZySize ComputeMinimalSize() override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }

protected:
    void Paint(ZyDrawer& drawer) override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDoublePress(const ZyMouseEvent& event) override;
    bool OnDrag(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    void OnCaptureLost() override { m_drag.reset(); }
    bool OnWheel(const ZyWheelEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    void SetPhase(double phase);

    std::shared_ptr<const ZySignalGenerator> m_generator;
    double* m_phase = nullptr;
    std::optional<ZyEndlessDrag> m_drag;
};
