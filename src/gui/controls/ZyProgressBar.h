#pragma once

#include "gui/base/ZyControl.h"

/// Shows how far long work has come: as a bar, and in per cent.
class ZyProgressBar final : public ZyControl
{
public:
    /// Begins at 0 of 100.
    explicit ZyProgressBar(ZyString name = {});

    void SetRange(double minimum, double maximum);
    double GetValue() const { return m_value; }
    void SetValue(double value); ///< Is not limited to the range.
    /// 0 at the minimum and 1 at the maximum; always 1 when they are equal.
    double GetProgress() const;
    ZyString GetText() const;

    ZyValueSpan GetValueSpan() const override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, false}; }
    void GetHelpText(ZyHelpDescription& help) const override;
    void LoadFromXml(const ZyXMLItem& item) override;

protected:
    void Paint(ZyDrawer& drawer) override;

private:
    int GetPercentage() const;
    int GetBarEnd() const;

    double m_minimum = 0, m_maximum = 100, m_value = 0;
};
