#pragma once

#include "gui/base/ZyControlType.h"
#include "gui/base/ZyStyleParts.h"
#include "gui/style/ZyTexture.h"

// The textures of each kind of control, and how they make up its background. The constructors read the kind's element
// of a definition, and throw when something that is required is missing.

class ZyControl;

/// One size of caption.
struct ZyCaptionTextures
{
    ZyStateTextures bar;
    ZyColor textColor;
    ZyColorOp textOp;
    ZyStdFont font;
    int height;     ///< Where the client area of a window begins.
    int topBorder;  ///< Other controls begin theirs that much lower.
    int barHeight;  ///< What is painted of it.
    int textOffset; ///< Downwards.
    /// Between the bar's edges and its text and buttons.
    int leftMargin, topMargin, rightMargin, bottomMargin;
    bool keepsBackgroundBelow;
    bool centersText;

    ZyCaptionTextures(const ZyXMLItem& item, ZyStyleSource& source);

    /// Where text and buttons go in a control of that width.
    ZyRect GetContentRect(int width) const;
};

/// Windows, panels and all else that may have a caption.
struct ZyFrameTextures
{
    ZyStateTextures background;
    ZyCaptionTextures smallCaption, normalCaption, largeCaption;

    ZyFrameTextures(const ZyXMLItem& item, ZyStyleSource& source);

    const ZyCaptionTextures* FindCaption(ZyCaptionType type) const;
    void Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyCaptionType captionType, ZyDrawState state) const;
    /// For a window that is not cut to what the frame covers: its ground goes on into the corners.
    void FillCorners(ZyDrawerToZyBitmap& drawer, const ZyRect& rect) const;
    /// How much of what lies below a frame it hides. Empty for a plain opaque rectangle, and for a frame that leaves
    /// even its middle open: that would take its content away.
    ZyAlphaMask MeasureCoverage(ZySize size, ZyCaptionType captionType) const;
};

struct ZyButtonTextures
{
    ZyStateTextures background;
    ZyPoint pressedContentMove;

    ZyButtonTextures(const ZyXMLItem& item, ZyStyleSource& source);
};

struct ZyCheckBoxTextures
{
    ZyStateTextures background, on, off, grayed;

    ZyCheckBoxTextures(const ZyXMLItem& item, ZyStyleSource& source);

    void Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, const ZyCheckMark& mark, int markWidth,
              ZyDrawState state) const;
};

/// Trackers and progress bars.
struct ZySliderTextures
{
    ZyStateTextures background, selector;
    std::optional<ZyStateTextures> valueButton;
    bool isSelectorOverlay; ///< Otherwise the selector takes the place of the background.
    int border;
    int valueButtonWidth = 0; ///< Grows with the text in it.

    ZySliderTextures(const ZyXMLItem& item, ZyStyleSource& source);

    ZyTrackerMeasures GetMeasures() const { return {border, valueButtonWidth}; }
    void Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, const ZyValueSpan& span, ZyDrawState state) const;
};

/// Rotators, which are all dial, and knobs, which have a text beside it.
struct ZyRotaryTextures
{
    ZyStateTextures dial, pointer, valueButton;
    double factor = 1;            ///< Of the user's size, which dials and pointers follow.
    double baseAngle = 0.785398;  ///< From straight down to the first and the last value, in radians.
    double pointerDistance = 0.5; ///< As a share of the dial's radius.

    ZyRotaryTextures() = default;
    ZyRotaryTextures(const ZyXMLItem& item, ZyStyleSource& source);

    /// The dial fills the rotator; its pointer is as large as its picture times the factor.
    void DrawRotator(ZyDrawerToZyBitmap& drawer, ZySize size, double value, ZyDrawState state) const;
    /// Dial and pointer are as large as their pictures times the factor, if the knob is tall enough.
    void DrawKnob(ZyDrawerToZyBitmap& drawer, ZySize size, double value, ZyDrawState state) const;

private:
    ZyRect GetPointerRect(ZyPoint center, ZySize dialSize, ZySize pointerSize, double value) const;
};

struct ZyScrollBarTextures
{
    ZyStateTextures background, thumb;
    int arrowLength;

    ZyScrollBarTextures(const ZyXMLItem& item, ZyStyleSource& source);

    ZyScrollBarMeasures GetMeasures() const { return {arrowLength, thumb.GetNormal().size.y}; }
};

/// Tab sets and menu bars.
struct ZyItemTextures
{
    ZyStateTextures background, item, selectedItem;

    ZyItemTextures(const ZyXMLItem& element, ZyStyleSource& source);
};

/// The rows of lists, trees and menus.
struct ZyRowTextures
{
    ZyStateTextures selector, selectedItem;

    ZyRowTextures(const ZyXMLItem& item, ZyStyleSource& source);
};

/// All textures of a style.
struct ZyControlTextures
{
    ZyFrameTextures window, panel, control, edit, menu;
    ZyButtonTextures button, captionButton;
    ZyCheckBoxTextures checkBox, radioButton;
    ZySliderTextures tracker, progressBar;
    ZyRotaryTextures rotator, knob;
    ZyScrollBarTextures horizontalScrollBar, verticalScrollBar;
    ZyItemTextures tabSet, menuBar;
    ZyRowTextures listRows, menuRows;
    ZyStateTextures verticalSplitter, horizontalSplitter;
    std::optional<ZyStateTextures> focus; ///< Around controls whose own textures don't show it.

    std::array<ZyBitmap, 3> checkIcons; ///< Of rows, by ZyCheckBoxState.
    std::uint8_t checkIconOpacity;
    ZyColor treeLineColor, treeFillColor;
    int treeSignInset;

    ZyControlTextures(const ZyXMLItem& root, ZyStyleSource& source);

    /// These are null for the types that have none.
    const ZyFrameTextures* FindFrame(ZyControlType type) const;
    const ZyStateTextures* FindBackground(ZyControlType type) const;
    /// Whether what a focused control is painted with tells it from others.
    bool ShowsFocus(const ZyControl& focused) const;
};
