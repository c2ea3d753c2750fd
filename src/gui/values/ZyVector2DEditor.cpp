/*
 * Keeps a direction and draws it as a line from the centre of a circle. The mouse, the XML
 * attribute, a stored state and a newly bound variable all pass through SetValue, which brings the
 * vector to length 1. Only OnDrag posts a notification, so loading and binding stay silent.
 */
#include "gui/values/ZyVector2DEditor.h"

#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"
#include "gui/values/ZyVector2DAttributes.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

#include <cmath>

ZyVector2DEditor::ZyVector2DEditor(ZyString name, ZyValueRef<ZyPointF> vector)
    : ZyControl(std::move(name)), m_vector(std::move(vector))
{}

void ZyVector2DEditor::SetValue(ZyPointF vector)
{
    // (3, 4) has length 5 and becomes (0.6, 0.8). A zero vector is kept as it is, which avoids
    // dividing by 0. Infinite or undefined components, or a length too large for a double, leave
    // the old value in place.
    const double length = std::hypot(vector.x, vector.y);
    if (std::isfinite(length) && m_vector.Set(length > 0 ? ZyPointF{vector.x / length, vector.y / length} : vector))
        Invalidate();
}

void ZyVector2DEditor::BindValue(ZyValueRef<ZyPointF> vector)
{
    m_vector = std::move(vector);
    SetValue(GetValue());
    // Needed even if SetValue changes nothing: the new variable may hold another direction than
    // the one on screen.
    Invalidate();
}

void ZyVector2DEditor::SetYUp(bool isUp)
{
    // Turns only the drawing and the reading of the mouse; the stored vector stays the same.
    m_isYUp = isUp;
    Invalidate();
}

ZySize ZyVector2DEditor::ComputeMinimalSize() { return GetStyle().Scale({64, 64}); }

ZyPoint ZyVector2DEditor::GetCenter() const
{
    const ZyRect& area = GetClientRect();
    return {(area.x1 + area.x2) / 2, (area.y1 + area.y2) / 2};
}

void ZyVector2DEditor::Paint(ZyDrawer& drawer)
{
    const ZyColor color = drawer.GetStdColor(ZyStdColor::Shape);
    const ZyPoint center = GetCenter();
    // An area of 64 by 64 gives a radius of 31, so the circle stays inside the edge.
    const int radius = (std::min(GetClientRect().GetWidth(), GetClientRect().GetHeight()) - 1) / 2;
    drawer.FillCircle(center, 3, color.Faded(120), ZyColorOp::Alphablend);
    drawer.Circle(center, radius, color.Faded(120), ZyColorOp::Alphablend);

    const ZyPointF vector = GetValue();
    drawer.MoveTo(center);
    // With the centre at (32, 32), a radius of 31 and the vector (0.6, 0.8), the line ends at (50,
    // 56), or at (50, 7) when y points up.
    drawer.LineTo(
        {static_cast<int>(center.x + radius * vector.x), static_cast<int>(center.y + radius * FlipY(vector.y))}, color,
        ZyColorOp::Alphablend);
}

bool ZyVector2DEditor::OnDrag(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    const ZyPoint way = event.position - GetCenter();
    // The same flip as in Paint, so the line points at the mouse. A press right on the centre
    // gives the zero vector.
    SetValue({static_cast<double>(way.x), FlipY(way.y)});
    PostNotify();
    return true;
}

void ZyVector2DEditor::GetHelpText(ZyHelpDescription& help) const
{
    ZyControl::GetHelpText(help);
    help.SetControl("Vector editor", "Vector editor is a simple control used to specify a 2D vector.");
    help.AddItems({"<control>Click/drag using left mouse button</control> to set the vector direction."});
}

void ZyVector2DEditor::LoadFromXml(const ZyXMLItem& item)
{
    if (const ZyString* text = item.FindAttribute(ZyVector2DAttributes().value))
        SetValue(ZyParsePointF(*text));
    ZyControl::LoadFromXml(item);
}

void ZyVector2DEditor::LoadState(const ZyXMLItem& state)
{
    ZyControl::LoadState(state);
    // A missing number falls back to the current one, and the mixture is brought to length 1
    // again: (0, 1) with only x = 1 stored becomes about (0.71, 0.71).
    SetValue({ZyReadNumber(state, "x", GetValue().x), ZyReadNumber(state, "y", GetValue().y)});
}

bool ZyVector2DEditor::StoreState(ZyXMLItem& state) const
{
    ZyControl::StoreState(state);
    state.SetAttributeDouble("x", GetValue().x);
    state.SetAttributeDouble("y", GetValue().y);
    // Reports a stored state whatever the base class returned.
    return true;
}
