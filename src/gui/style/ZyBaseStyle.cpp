#include "gui/style/ZyBaseStyle.h"

#include "gui/base/ZyControl.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyStyleDefinition.h"
#include "raster/ZyHsv.h"

#include <algorithm>
#include <utility>

void ZyBaseStyle::LoadDefinition(Definition definition, ZyStyleSettings settings)
{
    settings.LimitSizeFactors();
    ZyStyleSource source(*definition, settings);
    ZyStyleValues values(source);
    LoadTextures(source, values);

    // The old fonts go before the old definition, whose bytes they read.
    m_values = std::move(values);
    m_settings = settings;
    const bool isFirst = !std::exchange(m_definition, std::move(definition));
    if (!isFirst)
        ZyWindowSystem::Get().NotifyStyleChanged();
}

void ZyBaseStyle::LoadDefinition(Definition definition, const ZyXMLItem& settings)
{
    ZyStyleSettings merged = definition->GetOwnSettings();
    merged.Load(settings);
    LoadDefinition(std::move(definition), merged);
}

void ZyBaseStyle::SetSettings(const ZyStyleSettings& settings) { LoadDefinition(m_definition, settings); }

std::function<void()> ZyBaseStyle::RememberState()
{
    return [this, definition = m_definition, settings = m_settings] { LoadDefinition(definition, settings); };
}

void ZyBaseStyle::StoreSettings(ZyXMLItem& item) const { m_settings.Store(item); }

void ZyBaseStyle::LoadSettings(const ZyXMLItem& item) { LoadDefinition(m_definition, item); }

void ZyBaseStyle::LoadResources(ZyStream& stream)
{
    const auto definition = std::make_shared<const ZyStyleDefinition>(stream);
    LoadDefinition(definition, definition->GetOwnSettings());
}

void ZyBaseStyle::SaveResources(ZyStream& stream) const { m_definition->Write(stream, m_settings); }

ZySize ZyBaseStyle::Scale(ZySize size) const
{
    ZyStyleSettings enlarged = m_settings;
    enlarged.sizeFactors = {m_settings.sizeFactors.x * m_values.scale, m_settings.sizeFactors.y * m_values.scale};
    return enlarged.Scale(size);
}

std::uint8_t ZyBaseStyle::ApplyState(std::uint8_t alpha, ZyDrawState state) const
{
    const float factor =
        (state.isEnabled ? 1 : m_values.disabledFactor) * (state.isFocused ? m_values.focusedFactor : 1) *
        (state.isHovered ? m_values.hoveredFactor : 1) * (state.isPressed ? m_values.pressedFactor : 1);
    return static_cast<std::uint8_t>(std::clamp(alpha * factor, 0.0f, 255.0f));
}

ZyColor ZyBaseStyle::ApplyState(ZyColor color, ZyDrawState state) const
{
    color.alpha = ApplyState(color.alpha, state);
    return color;
}

bool ZyBaseStyle::HasInvertedColors(const ZyControl& control) const
{
    for (const ZyControl* outer = &control; outer; outer = outer->GetParent())
        if (const auto inverts = m_values.types[outer->GetControlType()].invertsColors)
            return *inverts;
    return false;
}

ZyColor ZyBaseStyle::GetStdColor(ZyStdColor color, const ZyControl* control, ZyDrawState state) const
{
    if (!control)
        return m_values.colors[color];
    ZyColor result = ApplyState(m_values.colors[color], state);
    const bool isInverted = HasInvertedColors(*control) != state.isInverted, isSignal = color >= ZyStdColor::Red;
    if (!isInverted && !isSignal)
        return result;

    // Red, green and blue lean towards the brightness of the text, so that they stand out as it does.
    const auto invertIfNeeded = [isInverted](int value) { return isInverted ? 255 - value : value; };
    const int textValue = invertIfNeeded(ZyRgbToHsv(m_values.colors[ZyStdColor::Text]).value);
    ZyHsv hsv = ZyRgbToHsv(result);
    hsv.value = static_cast<std::uint8_t>(isSignal ? 2 * hsv.value / 3 + textValue / 3 : invertIfNeeded(hsv.value));
    ZyHsvToRgb(result, hsv);
    return result;
}

std::uint8_t ZyBaseStyle::GetTextShadowAlpha(const ZyControl& control) const
{
    return m_values.types[control.GetControlType()].textShadowAlpha;
}

ZySize ZyBaseStyle::GetDefaultClientSize(const ZyControl& control) const
{
    return m_values.types[control.GetControlType()].minimalSize - GetBorders(control);
}

ZySize ZyBaseStyle::GetDefaultControlSize(const ZyControl& control) const
{
    const ZyStyleValues::ForType& type = m_values.types[control.GetControlType()];
    return ZyMax(type.defaultSize, type.minimalSize);
}
