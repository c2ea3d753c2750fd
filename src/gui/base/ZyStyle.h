#pragma once

#include "core/ZyColor.h"
#include "core/ZyObject.h"
#include "core/ZyRect.h"
#include "drawing/ZyStyleItems.h"
#include "gui/base/ZyControlType.h"

#include <map>
#include <memory>

class ZyBitmap;
class ZyControl;
class ZyDrawer;
class ZyFont;

/// Look and feel: every colour, font, metric, border and caption comes from here, never from a control.
///
/// This one is plain: flat grounds, one font, no pictures. A window without a style of its own has the default one.
class ZyStyle : public ZyObject
{
public:
    ZyStyle();
    ~ZyStyle() override;

    static ZyStyle& GetDefault();

    virtual const ZyBitmap& GetStdIcon(ZyStdIcon icon) const;
    virtual const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const;
    virtual const ZyFont& GetStdFont(ZyStdFont font) const;
    /// Without a control the plain colour; else as strong as the control's state asks for.
    virtual ZyColor GetStdColor(ZyStdColor color, const ZyControl* control, ZyDrawState state) const;
    virtual int GetMetric(ZyStyleMetric metric) const;
    virtual std::uint8_t GetTextShadowAlpha(const ZyControl& /*control*/) const { return 0; }
    virtual ZySize Scale(ZySize size) const { return size; }

    /// What the borders of both sides take along each axis; the caption is not among them.
    virtual ZySize GetBorders(const ZyControl& control) const;
    virtual int GetCaptionHeight(const ZyControl& control) const;
    ZyRect GetClientRect(const ZyControl& control) const; ///< Inside of borders and caption.
    ZySize ClientToControlSize(const ZyControl& control, ZySize client) const;
    bool IsInCaption(const ZyControl& control, ZyPoint point) const;
    /// The least client size for controls of this type.
    virtual ZySize GetDefaultClientSize(const ZyControl& control) const;
    /// The size of a control that nobody gave one.
    virtual ZySize GetDefaultControlSize(const ZyControl& control) const;
    ZySize
    GetHeaderSize(const ZyControl& control) const; ///< The size of a collapsed control; a width of 0 keeps its own.

    virtual void DrawControlBackground(const ZyControl& control, ZyDrawer& drawer) const;

private:
    const ZyFont& GetCaptionFont(const ZyControl& control) const;

    mutable std::map<ZyStdFont, std::unique_ptr<ZyFont>> m_fonts;
};
