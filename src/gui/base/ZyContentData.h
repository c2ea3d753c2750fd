#pragma once

#include "core/text/ZyString.h"
#include "drawing/ZyDrawer.h"
#include "drawing/ZyImageSource.h"
#include "gui/base/ZyAlignment.h"

#include <optional>

class ZySTML;
class ZyXMLItem;

/// Content that measures and draws itself. Sizes are without the borders.
class ZyContentObject : public ZyObject
{
public:
    virtual void Draw(ZyDrawer& drawer, const ZyRect& rect) const = 0;
    virtual ZySize ComputeSize(const ZyDrawStyle& /*style*/) const { return {0, 0}; }
    virtual bool CanWrap() const { return false; }
    virtual int ComputeWidth(const ZyDrawStyle& style, int /*height*/) const { return ComputeSize(style).x; }
    /// What it uses of a width, and the height that it needs there.
    virtual ZySize Measure(const ZyDrawStyle& style, int /*width*/) const { return ComputeSize(style); }
};

/// Where the picture stands, seen from the text.
enum class ZyImagePosition : std::uint8_t
{
    Right,
    Left,
    Below,
    Above
};

/// What a button, a label, a tab or a row shows: a text, a picture or both; or instead rich text, or an object.
///
/// A value: copies share documents and pictures, and changing one leaves the others alone. Setters can be chained:
/// ZyContentData("Save").SetImage(ZyStdIcon::Save). Plain text is never read as markup. Any thread may make one; only
/// the GUI thread measures and draws.
class ZyContentData
{
public:
    /// The usual placements of a text.
    static constexpr std::uint8_t singleLine = ZyTextMiddle | ZyTextSingleLine, wrapped = ZyTextMiddle;

    ZyContentData() = default;
    // Not inline: they are long, and GCC 12 warns of uninitialized members in them where there are none.
    ZyContentData(const ZyContentData&);
    ZyContentData(ZyContentData&&) noexcept;
    ZyContentData& operator=(const ZyContentData&);
    ZyContentData& operator=(ZyContentData&&) noexcept;
    ~ZyContentData();

    /// The placement adds up ZyTextPlacement bits.
    ZyContentData(ZyString text, std::uint8_t placement = singleLine);
    ZyContentData(const char* text, std::uint8_t placement = singleLine) : ZyContentData(ZyString(text), placement) {}
    /// The placement adds up ZyBitmapPlacement bits.
    ZyContentData(ZyImageSource image, std::uint8_t placement = 0);
    ZyContentData(ZyStdIcon icon, std::uint8_t placement = 0) : ZyContentData(ZyImageSource(icon), placement) {}
    ZyContentData(ZyStdBitmap bitmap, std::uint8_t placement = 0) : ZyContentData(ZyImageSource(bitmap), placement) {}
    /// Broken markup shows what stands before the fault. Names from outside go through ZyFormatMarkup.
    static ZyContentData CreateFromSTML(const ZyString& markup, bool isSingleLine = false);

    // What it shows. An object hides rich text, and rich text hides text and picture.

    ZyContentData& SetText(ZyString text);
    ZyContentData& SetTextCallback(std::function<ZyString()> callback); ///< Asked whenever the text is needed.
    ZyString GetText() const;                                           ///< The plain text.
    ZyContentData& SetImage(ZyImageSource image);
    /// A picture that takes its colour from the style.
    ZyContentData& SetAlphaMask(std::shared_ptr<const ZyAlphaMask> mask, ZyStdColor color = ZyStdColor::Shape);
    ZyContentData& SetSTML(ZySTML document); ///< Clears it first.
    ZyContentData& SetObject(std::shared_ptr<const ZyContentObject> object);
    /// Something of the caller's that goes along with the content and its copies, and ends with the last of them.
    ZyContentData& SetAttachment(std::shared_ptr<ZyObject> object) { return Set(m_attachment, std::move(object)); }
    ZyObject* GetAttachment() const { return m_attachment.get(); }
    /// Resets all but the alignment.
    void Clear();

    bool HasImage() const { return m_mask || !m_image.IsEmpty(); }
    bool HasSTML() const { return m_document != nullptr; }
    /// There is nothing to see.
    bool IsEmpty() const { return !m_object && !HasSTML() && !HasImage() && GetText().IsEmpty(); }

    // How it shows it.

    std::uint8_t GetTextPlacement() const { return m_textPlacement; }
    ZyContentData& SetTextPlacement(std::uint8_t placement) { return Set(m_textPlacement, placement); }
    ZyStdFont GetFont() const { return m_font; }
    ZyContentData& SetFont(ZyStdFont font) { return Set(m_font, font); }
    ZyContentData& SetColor(ZyStdColor color) { return Set(m_color, color); }
    ZyContentData& SetColor(ZyColor color) { return Set(m_color, color); }
    ZyContentData& SetTextOpacity(std::uint8_t opacity) { return Set(m_textOpacity, opacity); }
    ZyContentData& SetImagePlacement(std::uint8_t placement) { return Set(m_imagePlacement, placement); }
    ZyContentData& SetImageOpacity(std::uint8_t opacity) { return Set(m_imageOpacity, opacity); }
    ZyContentData& SetImagePosition(ZyImagePosition position) { return Set(m_imagePosition, position); }
    // The style scales these lengths.

    /// Between text and picture, where the style's space is less.
    ZyContentData& SetSpace(int length) { return Set(m_space, length); }
    /// On each side, in place of the style's.
    ZyContentData& SetBorders(ZySize borders) { return Set(m_borderX, borders.x).SetBorderY(borders.y); }
    ZyContentData& SetBorderY(int length) { return Set(m_borderY, length); } ///< Only above and below.

    /// Of the whole in its rectangle. LeftTop, the default, gives it all of the rectangle.
    ZyAlignment GetAlignment() const { return m_alignment; }
    ZyContentData& SetAlignment(ZyAlignment alignment) { return Set(m_alignment, alignment); }

    /// Reads "stml", or "text" and "icon" or "bitmap"; then "font", "alignment", "borderx", "bordery" and
    /// "spacebetweentextandbitmap". Throws for an unknown alignment.
    void LoadFromXml(const ZyXMLItem& item);

    // Sizes include the borders. The style is a drawer, or a control's GetDrawStyle().

    bool CanWrap() const;
    ZySize ComputeSize(const ZyDrawStyle& style) const; ///< With nothing wrapped.
    /// The narrowest width at which it is no higher than that.
    int ComputeWidth(const ZyDrawStyle& style, int height) const;
    /// What it uses of a width, and the height that it needs there.
    ZySize Measure(const ZyDrawStyle& style, int width) const;
    int ComputeHeight(const ZyDrawStyle& style, int width) const { return Measure(style, width).y; }
    int ComputeMinimalWidth(const ZyDrawStyle& style) const; ///< With all wrapped that can be.
    int ComputeUnwrappedHeight(const ZyDrawStyle& style) const;

    /// Nothing is drawn outside of the rectangle.
    void Draw(ZyDrawer& drawer, const ZyRect& rect) const;

private:
    template <typename Member, typename Value>
    ZyContentData& Set(Member& member, Value value)
    {
        member = std::move(value);
        return *this;
    }

    bool HasText() const { return m_text || m_textCallback; }
    bool IsImageBeside() const { return m_imagePosition <= ZyImagePosition::Left; }
    ZySize GetBorders(const ZyDrawStyle& style) const;
    ZySize GetImageSize(const ZyDrawStyle& style) const;
    ZySize GetImageRoom(const ZyDrawStyle& style) const;
    ZySize GetImageLoss(const ZyDrawStyle& style, const ZyRect& inner) const;
    ZySize AddImage(const ZyDrawStyle& style, ZySize text) const;
    ZyColor GetTextColor(const ZyDrawStyle& style) const;

    ZySize ComputeInnerSize(const ZyDrawStyle& style) const;
    int ComputeInnerWidth(const ZyDrawStyle& style, int height) const;
    int ComputeInnerMinimalWidth(const ZyDrawStyle& style) const;
    ZySize MeasureInside(const ZyDrawStyle& style, int width) const;
    ZyRect Align(const ZyDrawStyle& style, ZyRect rect) const;
    void DrawTextAndImage(ZyDrawer& drawer, const ZyRect& rect) const;
    void DrawText(ZyDrawer& drawer, const ZyRect& rect) const;
    void DrawImage(ZyDrawer& drawer, const ZyRect& rect) const;

    std::optional<ZyString> m_text;
    std::function<ZyString()> m_textCallback;
    ZyImageSource m_image;
    std::shared_ptr<const ZyAlphaMask> m_mask;
    std::shared_ptr<const ZySTML> m_document;
    std::shared_ptr<const ZyContentObject> m_object;
    std::shared_ptr<ZyObject> m_attachment;

    std::variant<ZyStdColor, ZyColor> m_color = ZyStdColor::Text;
    ZyStdColor m_maskColor = ZyStdColor::Shape;
    ZyStdFont m_font = ZyStdFont::Own;
    std::uint8_t m_textPlacement = wrapped, m_imagePlacement = 0;
    std::uint8_t m_textOpacity = 255, m_imageOpacity = 255;
    ZyImagePosition m_imagePosition = ZyImagePosition::Left;
    ZyAlignment m_alignment = ZyAlignment::LeftTop;
    int m_space = 0;
    std::optional<int> m_borderX, m_borderY;
};
