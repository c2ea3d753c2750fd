/*
 * Lays out cells side by side, each with a fixed width or a percentage of what the fixed parts of
 * the row leave. ComputeLeastSize must run first: it settles the percentages, prepares the cells
 * and adds up the fixed widths that GetCellWidth relies on. Measuring, layout and drawing all take
 * their widths from GetCellWidth, so they agree if a row is drawn as wide as it was laid out. A
 * cell takes its inset off the room it is given and adds it to the size it reports.
 */
#include "richtext/ZySTMLTable.h"

#include "drawing/ZyFont.h"
#include "io/ZyXMLItem.h"

namespace
{
// The inset counts on both sides: 10 by 20 with an inset of 3 becomes 16 by 26. A negative inset
// shrinks the size, as the cell's layout needs.
ZySize Grow(ZySize size, int inset) { return {ZySTMLBounded(size.x + 2 * inset), ZySTMLBounded(size.y + 2 * inset)}; }
} // namespace

void ZySTMLTableCell::LoadAttributes(const ZyXMLItem& tag)
{
    m_width.Load(tag, "width");
    m_verticalPlace = zyVerticalObjectLayoutNames.Parse<ZySTMLPlace>(tag.GetAttribute("valign"));
    m_padding = ZySTMLReadNumber(tag, "padding", m_padding);
    m_isAutoSized = ZySTMLReadNumber(tag, "autosize", 0) != 0;
    m_background.LoadBorder(tag);
    m_background.LoadFill(tag);
}

void ZySTMLTableCell::FitBullet()
{
    m_isAutoSized = m_isBullet = true;
    m_verticalPlace = ZySTMLPlace::Center;
}

std::optional<int> ZySTMLTableCell::GetWantedPercent() const
{
    // A cell that sizes itself never takes part in the percentages, whatever width its tag gives.
    return m_width.IsPercent() && !m_isAutoSized ? std::optional(m_width.value) : std::nullopt;
}

ZySize ZySTMLTableCell::ComputeLeastSize(const ZySTMLContext& context)
{
    // The content comes first, because Measure below needs it prepared.
    const ZySize content = ZySTMLContainer::ComputeLeastSize(context);
    const int wanted = m_width.GetFixedWidth(context.style);
    if (m_isBullet)
        m_lineHeight = context.style.GetStdFont(context.font).GetLineHeight();
    // A cell that sizes itself counts its inset twice: that is the room behind a bullet.
    m_fixedWidth = GetWantedPercent() ? 0 : (m_isAutoSized ? Measure(ZySTMLUnlimited).x : wanted) + 2 * GetInset();
    return Grow({std::max(content.x, wanted), content.y}, GetInset());
}

ZySize ZySTMLTableCell::Measure(int width) const
{
    return Grow(ZySTMLContainer::Measure(width - 2 * GetInset()), GetInset());
}

int ZySTMLTableCell::ComputeLayoutSize(ZySize room)
{
    return ZySTMLContainer::ComputeLayoutSize(Grow(room, -GetInset())) + 2 * GetInset();
}

void ZySTMLTableCell::Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const
{
    const bool isContentInverted = m_background.Draw(canvas.drawer, rect, isInverted);
    ZyRect inside = ZyShrink(rect, GetInset());
    const int height = GetLayoutHeight() - 2 * GetInset();
    // A bullet is placed within the first line, not the whole cell. With rows 0 to 59, a line
    // height of 14 and a bullet 6 high, y2 becomes 13 and the bullet starts at 6 - 2 = 4.
    if (m_isBullet)
        inside.y2 = std::min(inside.y2, inside.y1 + std::max(height, m_lineHeight) - 1);
    // The maximum keeps content that is higher than the cell from starting above it.
    if (m_verticalPlace == ZySTMLPlace::Center)
        inside.y1 = std::max(inside.y1, (inside.y1 + inside.y2) / 2 - (height - 1) / 2);
    else if (m_verticalPlace == ZySTMLPlace::End)
        inside.y1 = std::max(inside.y1, inside.y2 - height + 1);
    ZySTMLContainer::Draw(canvas, inside, isContentInverted);
}

void ZySTMLTableRow::LoadAttributes(const ZyXMLItem& tag)
{
    m_height.Load(tag, "height");
    m_padding = ZySTMLReadNumber(tag, "padding", 0);
    m_cellSpace = ZySTMLReadNumber(tag, "cellspaces", 0);
    m_background.LoadBorder(tag);
}

ZySTMLTableCell& ZySTMLTableRow::AddCell()
{
    // Each cell has its own allocation, so pointers to it stay valid when m_columns grows.
    m_columns.push_back({std::make_unique<ZySTMLTableCell>()});
    return *GetLastCell();
}

bool ZySTMLTableRow::StartsNewLine() const
{
    return std::ranges::any_of(m_columns, [](const Column& column) { return column.cell->StartsNewLine(); });
}

bool ZySTMLTableRow::HasFixedHeight() const
{
    // A metric height is fixed even if it is 0; another one that is no percentage only if it isn't
    // 0.
    return m_height.mode == ZySTMLSizeSpec::Mode::Metric || (!m_height.IsPercent() && m_height.value != 0);
}

/// Cells without a width share what the others leave of 100.
void ZySTMLTableRow::SharePercentages()
{
    int left = 100, sharerCount = 0;
    for (Column& column : m_columns)
    {
        column.percent = column.cell->GetWantedPercent().value_or(0);
        left = ZySTMLBounded(left - column.percent);
        // An empty optional doesn't equal 0, so cells of fixed width are not counted as sharers.
        sharerCount += column.cell->GetWantedPercent() == 0;
    }
    for (Column& column : m_columns)
        if (column.cell->GetWantedPercent() == 0)
        {
            // Dividing anew what is left loses nothing to rounding: three sharers of 100 get 33,
            // 33 and 34.
            column.percent = left / sharerCount--;
            left -= column.percent;
        }
}

int ZySTMLTableRow::GetCellWidth(const Column& column, int rowWidth) const
{
    // In a row of 500 with 100 fixed, a cell of 25 percent gets 25 * 400 / 100 = 100. The product
    // is 64 bits wide, lest it overflow.
    return ZySTMLBounded(column.cell->GetFixedWidth() +
                         static_cast<std::int64_t>(column.percent) * (rowWidth - m_fixedWidth) / 100);
}

ZySize ZySTMLTableRow::Enclose(const std::function<ZySize(const Column&)>& getSize) const
{
    std::int64_t sharedWidth = 0;
    int height = 0;
    for (const Column& column : m_columns)
    {
        const ZySize size = getSize(column);
        height = std::max(height, size.y);
        // This reverses GetCellWidth, and has to round up: 50 at 30 percent needs (5,000 + 29) /
        // 30 = 167, as 166 would give the cell only 49.
        if (column.percent > 0)
            sharedWidth =
                std::max(sharedWidth, (static_cast<std::int64_t>(size.x) * 100 + column.percent - 1) / column.percent);
    }
    return {ZySTMLBounded(m_fixedWidth + sharedWidth), ZySTMLBounded(height + 2 * GetInset())};
}

ZySize ZySTMLTableRow::ComputeLeastSize(const ZySTMLContext& context)
{
    SharePercentages();
    m_fixedHeight = m_height.GetFixedHeight(context.style);
    // Starts one space short, because the loop adds one for each cell, but spaces stand only
    // between them: three cells with a space of 5 make -5 + 15 = 10.
    m_fixedWidth = 2 * GetInset() - m_cellSpace;
    for (const Column& column : m_columns)
    {
        column.cell->Prepare(context);
        m_fixedWidth = ZySTMLBounded(m_fixedWidth + m_cellSpace + column.cell->GetFixedWidth());
    }
    const ZySize size = Enclose([](const Column& column) { return column.cell->GetLeastSize(); });
    return {size.x, HasFixedHeight() ? m_fixedHeight : size.y};
}

ZySize ZySTMLTableRow::Measure(int width) const
{
    if (HasFixedHeight())
        return GetLeastSize();
    return Enclose([&](const Column& column) { return column.cell->Measure(GetCellWidth(column, width)); });
}

int ZySTMLTableRow::ComputeLayoutSize(ZySize room)
{
    // Enclose serves to lay out each cell once and find the highest. Only the height is used, so
    // the width is left at 0. Cells higher than a fixed height make the row higher.
    const ZySize natural = Enclose([&](const Column& column) {
        return ZySize{0, column.cell->LayOut({GetCellWidth(column, room.x), room.y - 2 * GetInset()})};
    });
    return std::max(natural.y, m_height.GetShare(room.y, m_fixedHeight));
}

void ZySTMLTableRow::Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const
{
    // A row loads a border but no fill, so the cells get isInverted as it came.
    m_background.Draw(canvas.drawer, rect, isInverted);
    const ZyRect inside = ZyShrink(rect, GetInset());
    int left = inside.x1;
    for (const Column& column : m_columns)
    {
        const int width = GetCellWidth(column, rect.GetWidth());
        column.cell->Draw(canvas, {left, inside.y1, left + width - 1, inside.y2}, isInverted);
        left = ZySTMLBounded(left + width + m_cellSpace);
    }
}
