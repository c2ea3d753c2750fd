#include "analyzer/editor/ZyLookControls.h"

#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyButton.h"

namespace
{
class Swatch final : public ZyButton
{
public:
    explicit Swatch(ZyValueRef<ZyColor> color) : ZyButton("Color"), m_color(std::move(color)) {}

    ZySize ComputeMinimalSize() override { return GetStyle().Scale({32, 16}); }

    void Paint(ZyDrawer& drawer) override
    {
        const ZyRect& area = GetClientRect();
        drawer.FillRectangle({area.x1 + 5, area.y1 + 5, area.x2 - 5, area.y2 - 5}, m_color.Get(),
                             ZyColorOp::Alphablend);
        drawer.Rectangle({area.x1 + 4, area.y1 + 4, area.x2 - 4, area.y2 - 4}, drawer.GetStdColor(ZyStdColor::Shape),
                         ZyColorOp::Alphablend);
    }

private:
    ZyValueRef<ZyColor> m_color;
};
} // namespace

ZyControl& ZyAddColorButton(ZyControl& parent, ZyValueRef<ZyColor> color, bool hasBorder)
{
    auto& button = parent.AddChild<Swatch>(std::move(color));
    if (!hasBorder)
        button.SetControlType(ZyControlType::NoBackground);
    return button;
}
