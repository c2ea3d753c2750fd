#pragma once

#include "richtext/ZySTMLContainer.h"

/// One cell of a row: a container with a border and padding around it.
class ZySTMLTableCell final : public ZySTMLContainer
{
public:
    void LoadAttributes(const ZyXMLItem& tag);
    /// Makes it as wide as its content, which stands beside the first line of the next cell.
    void FitBullet();

    ZySize Measure(int width) const override;
    void Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const override;

    /// Its percentage of what the fixed cells leave, 0 for an equal share. None for a cell of fixed width.
    std::optional<int> GetWantedPercent() const;
    int GetFixedWidth() const { return m_fixedWidth; }

protected:
    ZySize ComputeLeastSize(const ZySTMLContext& context) override;
    int ComputeLayoutSize(ZySize room) override;

private:
    int GetInset() const { return m_padding + m_background.border; }

    ZySTMLBackground m_background;
    ZySTMLSizeSpec m_width{ZySTMLSizeSpec::Mode::Percent};
    ZySTMLPlace m_verticalPlace = ZySTMLPlace::Start;
    int m_padding = 2;
    bool m_isAutoSized = false;
    int m_fixedWidth = 0;
    bool m_isBullet = false;
    int m_lineHeight = 0; ///< Of a bullet's text.
};

/// Cells side by side. Rows know nothing of each other: a table is rows whose cells have equal widths.
class ZySTMLTableRow final : public ZySTMLItem
{
public:
    void LoadAttributes(const ZyXMLItem& tag);
    ZySTMLTableCell& AddCell();
    ZySTMLTableCell* GetLastCell() const { return m_columns.empty() ? nullptr : m_columns.back().cell.get(); }

    ZySize Measure(int width) const override;
    bool StartsNewLine() const override;
    void Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const override;

protected:
    ZySize ComputeLeastSize(const ZySTMLContext& context) override;
    int ComputeLayoutSize(ZySize room) override;

private:
    struct Column
    {
        std::unique_ptr<ZySTMLTableCell> cell;
        int percent = 0; ///< 0 for a cell of fixed width.
    };

    int GetInset() const { return m_padding + m_background.border; }
    bool HasFixedHeight() const;
    void SharePercentages();
    int GetCellWidth(const Column& column, int rowWidth) const;
    /// The size of the row in which every cell has at least the size that getSize(column) asks for.
    ZySize Enclose(const std::function<ZySize(const Column&)>& getSize) const;

    std::vector<Column> m_columns;
    ZySTMLBackground m_background;
    ZySTMLSizeSpec m_height;
    int m_padding = 0, m_cellSpace = 0;
    int m_fixedWidth = 0; ///< All that the percentages don't share: fixed cells, spaces and insets.
    int m_fixedHeight = 0;
};
