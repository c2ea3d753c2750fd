#pragma once

#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

/// Adds nothing to what controls ask for but a caption of 20 pixels, so that a test can count pixels.
class PlainStyle final : public ZyStyle
{
public:
    explicit PlainStyle(int spacing = 0) : m_spacing(spacing) {}

    int GetMetric(ZyStyleMetric metric) const override
    {
        return metric == ZyStyleMetric::DefLayoutSpace ? m_spacing : ZyStyle::GetMetric(metric);
    }
    ZySize Scale(ZySize size) const override { return {size.x * percent / 100, size.y * percent / 100}; }
    ZySize GetBorders(const ZyControl&) const override { return {0, 0}; }
    int GetCaptionHeight(const ZyControl& control) const override
    {
        return control.GetCaptionType() == ZyCaptionType::None ? 0 : 20;
    }
    ZySize GetDefaultClientSize(const ZyControl&) const override { return {0, 0}; }
    ZySize GetDefaultControlSize(const ZyControl&) const override { return {0, 0}; }

    int percent = 100;

private:
    int m_spacing;
};
