#pragma once

#include "gui/base/ZyControl.h"
#include "io/values/ZyValueRef.h"

/// Edits a direction: a vector of length 1, or of none, that turns towards the pressed mouse and posts OnNotify.
class ZyVector2DEditor final : public ZyControl
{
public:
    /// The vector may be a variable of the owner's, who calls Refresh after changing it.
    explicit ZyVector2DEditor(ZyString name = {}, ZyValueRef<ZyPointF> vector = {});

    ZyPointF GetValue() const { return m_vector.Get(); }
    /// Takes the vector's direction, and posts nothing. One without a finite length is ignored.
    void SetValue(ZyPointF vector);
    /// Keeps the vector in a variable of the owner's from now on, and brings that to length 1.
    void BindValue(ZyValueRef<ZyPointF> vector);
    /// At first y grows downwards, as on the screen.
    void SetYUp(bool isUp);

    ZySize ComputeMinimalSize() override;
    void GetHelpText(ZyHelpDescription& help) const override;
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    void Paint(ZyDrawer& drawer) override;
    bool OnPress(const ZyMouseEvent& event) override { return OnDrag(event); }
    bool OnDrag(const ZyMouseEvent& event) override;

private:
    ZyPoint GetCenter() const;
    double FlipY(double y) const { return m_isYUp ? 0 - y : y; } ///< Never -0.

    ZyValueRef<ZyPointF> m_vector;
    bool m_isYUp = false;
};
