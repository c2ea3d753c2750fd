#pragma once

#include "richtext/ZySTMLItem.h"

/// Something with a size of its own: in a line of text, or between paragraphs. Its attributes may make it larger.
class ZySTMLObject : public ZySTMLItem
{
public:
    virtual void LoadAttributes(const ZyXMLItem& tag);

    ZySize Measure(int /*width*/) const final { return GetLeastSize(); }
    void Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const final;

protected:
    explicit ZySTMLObject(ZySTMLSizeSpec width = {}) : m_width(width) {}

    virtual ZySize GetObjectSize(const ZySTMLContext& /*context*/) const { return {1, 1}; }
    virtual void DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const = 0;

private:
    ZySize ComputeLeastSize(const ZySTMLContext& context) final;
    int ComputeLayoutSize(ZySize room) final;

    ZySTMLSizeSpec m_width, m_height;
    ZySTMLPlace m_horizontalPlace = ZySTMLPlace::Start, m_verticalPlace = ZySTMLPlace::Center;
    ZySize m_fixedSize{0, 0};
};

/// One of the style's pictures, or one that the document has by a number.
class ZySTMLImage final : public ZySTMLObject
{
public:
    ZySTMLImage() = default;
    explicit ZySTMLImage(ZyImageSource image) : m_image(std::move(image)) {}
    void LoadAttributes(const ZyXMLItem& tag) override;

private:
    const ZyBitmap& GetBitmap(const ZySTMLContext& context) const;
    ZySize GetObjectSize(const ZySTMLContext& context) const override;
    void DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const override;

    ZyImageSource m_image;
    std::optional<std::uint32_t> m_number;
};

/// A horizontal rule.
class ZySTMLLine final : public ZySTMLObject
{
public:
    ZySTMLLine() : ZySTMLObject({ZySTMLSizeSpec::Mode::Percent, 100}) {}
    void LoadAttributes(const ZyXMLItem& tag) override;

private:
    ZySize GetObjectSize(const ZySTMLContext& context) const override;
    void DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const override;

    int m_thickness = 1;
    ZyStdColor m_color = ZyStdColor::Shape;
    std::uint8_t m_alpha = 200;
    ZySize m_margin{6, 6};
};

class ZySTMLRectangle final : public ZySTMLObject
{
public:
    void LoadAttributes(const ZyXMLItem& tag) override;

private:
    void DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const override;

    ZyColor m_color = ZyColor::FromRGB(0xFF0000), m_borderColor;
};

/// A bar from a middle value to the value that it shows.
class ZySTMLIndicator final : public ZySTMLObject
{
public:
    void LoadAttributes(const ZyXMLItem& tag) override;

private:
    /// None when the range is empty.
    std::optional<int> GetPosition(double value, const ZyRect& rect) const;
    void DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const override;

    ZyColor m_color = ZyColor::FromRGB(0xFF0000), m_borderColor = ZyColor::FromRGB(0);
    double m_value = 0, m_minimum = 0, m_maximum = 1, m_middle = 0;
};
