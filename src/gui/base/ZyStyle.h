#pragma once

#include "core/ZyColor.h"
#include "core/ZyObject.h"
#include "core/ZyRect.h"
#include "drawing/ZyStyleItems.h"
#include "gui/base/ZyAxis.h"
#include "gui/base/ZyControlType.h"
#include "gui/base/ZyStyleParts.h"

#include <map>
#include <memory>

class ZyAlphaMask;
class ZyBitmap;
class ZyControl;
class ZyDrawer;
class ZyFont;
struct ZyCursor;

/// Look and feel: every colour, font, metric, border and caption comes from here, never from a control.
///
/// Users see a ZyTexturedStyle. This class answers everything plainly, with flat grounds and dots for icons, so that
/// controls work without any artwork. A window without a style of its own has the default one.
///
/// Belongs to the GUI thread. Fonts and pictures last until the style changes: ask for them when they are needed.
class ZyStyle : public ZyObject
{
public:
    ZyStyle();
    ~ZyStyle() override;

    static ZyStyle& GetDefault();

    // Standard items.

    virtual const ZyBitmap& GetStdIcon(ZyStdIcon icon) const;
    virtual const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const;
    virtual const ZyFont& GetStdFont(ZyStdFont font) const;
    /// Null leaves it to the desktop.
    virtual const ZyCursor* GetStdCursor(ZyStdCursor /*cursor*/) const { return nullptr; }
    /// Without a control the plain colour; else as strong as the state asks for.
    virtual ZyColor GetStdColor(ZyStdColor color, const ZyControl* control, ZyDrawState state) const;
    virtual int GetMetric(ZyStyleMetric metric) const;
    virtual std::uint8_t GetTextShadowAlpha(const ZyControl& /*control*/) const { return 0; }
    /// Applies the user's size factors.
    virtual ZySize Scale(ZySize size) const { return size; }
    int ScaleX(int length) const { return Scale({length, 0}).x; }
    int ScaleY(int length) const { return Scale({0, length}).y; }

    // Borders, captions and sizes.

    /// What the borders of both sides take along each axis; the caption is not among them.
    virtual ZySize GetBorders(const ZyControl& control) const;
    virtual int GetCaptionHeight(const ZyControl& control) const;
    virtual ZyRect GetClientRect(const ZyControl& control) const; ///< Inside of borders and caption.
    ZySize ClientToControlSize(const ZyControl& control, ZySize client) const;
    virtual bool IsInCaption(const ZyControl& control, ZyPoint point) const;
    /// The least client size for controls of this type.
    virtual ZySize GetDefaultClientSize(const ZyControl& control) const;
    /// The size of a control that nobody gave one.
    virtual ZySize GetDefaultControlSize(const ZyControl& control) const;
    /// The size of a collapsed control; a width of 0 keeps its own.
    virtual ZySize GetHeaderSize(const ZyControl& control) const;
    /// Called whenever the control is placed, for what the style adds to it: the buttons of its caption, and a window's
    /// scroll bar.
    virtual void AttachToControl(ZyControl& control) const;

    /// What a window covers at its present size; the rest is cut away. An empty mask leaves it a rectangle.
    virtual ZyAlphaMask CreateWindowShape(const ZyControl& window) const;

    // The geometry of parts, in the control's coordinates.

    /// Where a button's content goes: some styles move it while the button is pressed.
    virtual ZyRect MoveContentWhenPressed(const ZyControl& /*control*/, const ZyRect& content) const { return content; }
    virtual ZyScrollBarMeasures GetScrollBarMeasures(const ZyControl& bar) const;
    virtual ZyTrackerMeasures GetTrackerMeasures() const { return {1, 0}; }
    /// Empty unless the style has value buttons, the tracker wants one and is wide enough for it.
    ZyRect GetValueButtonRect(const ZyControl& tracker) const;
    /// 0 at the track's left end and 1 at its right end, less or more beyond them.
    double PositionToValue(const ZyControl& tracker, int x) const;

    // Drawing. The parts take their state from the drawer.

    /// Ground and caption, with what the control's GetValueSpan, GetCheckMark or GetThumb tells: the span of trackers
    /// and progress bars, the dial of knobs and rotators, the mark of check boxes, the thumb of scroll bars.
    virtual void DrawControlBackground(const ZyControl& control, ZyDrawer& drawer) const;
    /// Outlines the GetFocusRect of a control that has the focus, unless its background shows that already.
    virtual void DrawFocus(const ZyControl& control, ZyDrawer& drawer) const;
    /// The check box of a row.
    virtual void DrawCheckIcon(ZyDrawer& drawer, ZyCheckBoxState state, const ZyRect& rect) const;
    /// The ground of a row; menus have a look of their own.
    virtual void DrawItemBackground(const ZyControl& control, ZyDrawer& drawer, const ZyRect& rect,
                                    ZyItemState item) const;
    /// A disc with a minus sign, or a plus sign while closed, whose strokes cross at the given point.
    void DrawTreeExpander(ZyDrawer& drawer, const ZyRect& rect, ZyPoint cross, bool isOpen) const;
    /// A dotted line across or down, without its last pixel.
    void DrawTreeLine(ZyDrawer& drawer, ZyPoint from, ZyPoint to) const;
    virtual void DrawTab(ZyDrawer& drawer, const ZyRect& rect, bool isSelected) const;
    virtual void DrawMenuBarItem(ZyDrawer& drawer, const ZyRect& rect, bool isOpen, bool isEnabled) const;
    /// A bar that runs along the given axis: Y stands between two columns.
    virtual void DrawSplitter(ZyDrawer& drawer, const ZyRect& rect, ZyAxis along, bool isPressed) const;

protected:
    /// On each side of a control that is no window.
    virtual ZySize GetBorderSize(ZyControlType type) const;

    struct TreeLook
    {
        ZyColor line, fill;
        int signInset; ///< From the expander's edges to the ends of its strokes.
    };
    virtual TreeLook GetTreeLook(ZyDrawState state) const;

private:
    mutable std::map<ZyStdFont, std::unique_ptr<ZyFont>> m_fonts;
};
