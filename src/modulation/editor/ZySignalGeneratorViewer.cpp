#include "modulation/editor/ZySignalGeneratorViewer.h"

#include "gui/base/ZyStyle.h"
#include "modulation/ZySignalGenerator.h"
#include "modulation/editor/ZyCurvePictures.h"

ZySignalGeneratorViewer::ZySignalGeneratorViewer(ZyString name, std::shared_ptr<const ZySignalGenerator> generator)
    : ZyControl(std::move(name)), m_generator(generator ? std::move(generator) : std::make_shared<ZySignalGenerator>())
{
    SetControlType(ZyControlType::NoBackground);
    SetTabStop(false);
}

ZySize ZySignalGeneratorViewer::ComputeMinimalSize() { return {1, GetStyle().ScaleY(92)}; }

void ZySignalGeneratorViewer::Paint(ZyDrawer& drawer)
{
    constexpr int margin = 5;
    const ZyRect area = ZyShrink(GetClientRect(), margin);
    const int middle = (area.y1 + area.y2) / 2, height = area.y2 - middle;
    const ZyColor color = drawer.GetStdColor(ZyStdColor::Shape);
    drawer.FillRectangle({area.x1, middle, area.x2, middle}, color.Faded(80), ZyColorOp::Alphablend);
    if (area.IsEmpty() || height < 1)
        return;

    std::vector<double> rows(static_cast<std::size_t>(area.GetWidth()));
    for (std::size_t x = 0; x < rows.size(); ++x)
        rows[x] = middle - m_generator->GetWaveform().GetValueAt(static_cast<double>(x) / area.GetWidth()) *
                               static_cast<double>(height);
    ZyDrawFilledCurve(drawer, area.x1, rows, middle, color);
}

bool ZySignalGeneratorViewer::OnPress(const ZyMouseEvent& event)
{
    if (!m_phase || !event.IsLeft())
        return false;
    m_drag.emplace(*this, event.position);
    return true;
}

bool ZySignalGeneratorViewer::OnDoublePress(const ZyMouseEvent& event)
{
    if (!m_phase || !event.IsLeft())
        return false;
    SetPhase(0);
    return true;
}

bool ZySignalGeneratorViewer::OnDrag(const ZyMouseEvent& event)
{
    if (!m_phase || !m_drag)
        return false;
    SetPhase(*m_phase + static_cast<double>(m_drag->Follow(event.position).x) / std::max(GetSize().x, 1));
    return true;
}

bool ZySignalGeneratorViewer::OnRelease(const ZyMouseEvent& event)
{
    if (!m_drag || !event.IsLeft())
        return false;
    m_drag->ReturnPointer();
    m_drag.reset();
    return true;
}

bool ZySignalGeneratorViewer::OnWheel(const ZyWheelEvent& event)
{
    if (m_phase)
        SetPhase(*m_phase + event.GetSteps() * 0.01);
    return m_phase != nullptr;
}

ZyStdCursor ZySignalGeneratorViewer::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    if (!m_phase)
        return ZyControl::GetCursor(point, own);
    return m_drag && m_drag->HidesPointer() ? ZyStdCursor::Hollow : ZyStdCursor::ArrowLR;
}

void ZySignalGeneratorViewer::SetPhase(double phase)
{
    *m_phase = std::clamp(phase, -1.0, 1.0);
    PostNotify();
}
