#pragma once

#include "gui/base/ZyStyle.h"
#include "gui/style/ZyStyleSettings.h"
#include "gui/style/ZyStyleValues.h"

#include <functional>

class ZyStream;
class ZyStyleDefinition;
class ZyXMLItem;

/// A style that comes from a definition: its fonts, icons, cursors, colours and measures, with the user's settings.
///
/// Every change shows at once in all windows. One that fails throws, and leaves the style as it was.
class ZyBaseStyle : public ZyStyle
{
public:
    const ZyStyleSettings& GetSettings() const { return m_settings; }
    /// Quick enough to follow a drag: nothing is read or decoded again. Size factors are limited to their range.
    void SetSettings(const ZyStyleSettings& settings);

    /// Gives what brings the present state back, whatever becomes of its file. The style must outlive it.
    virtual std::function<void()> RememberState();

    /// All that the user chose, as attributes: for the next start.
    virtual void StoreSettings(ZyXMLItem& item) const;
    /// Colours that the item lacks become the definition's own.
    virtual void LoadSettings(const ZyXMLItem& item);

    /// Takes the definition, with its own settings, from a style file.
    void LoadResources(ZyStream& stream);
    /// Writes a style file that has the present settings as its own.
    void SaveResources(ZyStream& stream) const;

    const ZyBitmap& GetStdIcon(ZyStdIcon icon) const override { return m_values.icons[icon]; }
    const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const override { return m_values.bitmaps[bitmap]; }
    const ZyFont& GetStdFont(ZyStdFont font) const override { return m_values.fonts[font]; }
    const ZyCursor* GetStdCursor(ZyStdCursor cursor) const override { return &m_values.cursors[cursor]; }
    ZyColor GetStdColor(ZyStdColor color, const ZyControl* control, ZyDrawState state) const override;
    int GetMetric(ZyStyleMetric metric) const override { return m_values.metrics[metric]; }
    std::uint8_t GetTextShadowAlpha(const ZyControl& control) const override;
    ZySize Scale(ZySize size) const override;

    ZySize GetDefaultClientSize(const ZyControl& control) const override;
    ZySize GetDefaultControlSize(const ZyControl& control) const override;

protected:
    using Definition = std::shared_ptr<const ZyStyleDefinition>;

    /// A subclass's constructor must load a definition.
    ZyBaseStyle() = default;

    void LoadDefinition(Definition definition, ZyStyleSettings settings);
    /// With the settings of an item where it has them, and else the definition's own colours.
    void LoadDefinition(Definition definition, const ZyXMLItem& settings);
    /// Reads the rest of a definition, all or nothing, and fits the sizes among the values to it.
    virtual void LoadTextures(ZyStyleSource& source, ZyStyleValues& values) = 0;

    std::uint8_t ApplyState(std::uint8_t alpha, ZyDrawState state) const;
    ZyColor ApplyState(ZyColor color, ZyDrawState state) const;

private:
    bool HasInvertedColors(const ZyControl& control) const;

    Definition m_definition;
    ZyStyleSettings m_settings;
    ZyStyleValues m_values;
};
