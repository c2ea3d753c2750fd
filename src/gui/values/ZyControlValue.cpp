/*
 * Keeps one value or the two limits of an interval, writes what the user does into them and shows
 * them as text. Steps, positions, resets, menu choices and entered texts all pass through Change,
 * which puts a gesture around them, and refreshes and posts a notification if the value reports a
 * change. Refresh is the way back to the screen: it sorts the limits, then renews the text and the
 * remembered span. Menu and text entry share m_popup and come back later through callbacks.
 * Loading a state goes around the gestures and notifies directly.
 */
#include "gui/values/ZyControlValue.h"

#include "core/ZyWrap.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyEditTextDialog.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyDescriptionReader.h"
#include "gui/base/ZyStyle.h"
#include "gui/values/ZyValueMenu.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{
/// An integer with a wide range has more items than any screen has room for.
constexpr int mostMenuItems = 2000;

ZyContentData MakeBlankContent() { return {"", ZyContentData::singleLine | ZyTextCenter | ZyTextEllipsisBehind}; }

ZyString JoinLimits(const ZyString& bottom, const ZyString& top) { return bottom + " .. " + top; }

std::unique_ptr<ZyValue> CreateValue(const ZyXMLItem& item, const char* name)
{
    // Null if the description lacks this item or no reader for values is installed. The control
    // then simply has no such value.
    const ZyXMLItem* definition = item.FindSubItem(name);
    const auto create = zyDescriptionReader.createValue;
    return definition && create ? create(*definition) : nullptr;
}
} // namespace

ZyControlValue::ZyControlValue(ZyString name, ZyControlType type, std::unique_ptr<ZyValue> value,
                               std::unique_ptr<ZyValue> maxValue)
    : ZyControlContent(std::move(name), MakeBlankContent())
{
    SetControlType(type);
    SetHoverFeedback(true);
    GetPlacement().ratio.y = 0;
    // Comes last, as it refreshes the content set up above. During construction this runs the
    // Refresh of this class, not an override in a derived one.
    SetValue(std::move(value), std::move(maxValue));
}

ZyControlValue::~ZyControlValue() = default;

ZyValue* ZyControlValue::GetValue(ZyLimit limit) const { return (limit == ZyLimit::Top ? m_maxValue : m_value).get(); }

void ZyControlValue::SetValue(std::unique_ptr<ZyValue> value, std::unique_ptr<ZyValue> maxValue)
{
    m_value = std::move(value);
    // A top limit without a bottom one is dropped. Other methods rely on this: where m_maxValue is
    // set, m_value is set too.
    m_maxValue = m_value ? std::move(maxValue) : nullptr;
    Refresh();
}

// Callers use m_value unchecked after this. The count above 0 also keeps StepItem from wrapping
// around nothing.
bool ZyControlValue::HasSteps() const { return m_value && !m_maxValue && m_value->GetItemCount() > 0; }

double ZyControlValue::GetNormalized(ZyLimit limit) const
{
    const ZyValue* value = GetValue(limit);
    return value ? value->GetNormalized() : 0;
}

void ZyControlValue::SetValueBarAlpha(std::uint8_t alpha)
{
    m_valueBarAlpha = alpha;
    Invalidate();
}

// Changes.

void ZyControlValue::BeginGesture()
{
    // The flag is set before the event fires, so a listener that causes another change joins this
    // gesture and doesn't begin a second one.
    if (!std::exchange(m_isInGesture, true))
        OnGestureBegin.Fire({this});
}

void ZyControlValue::EndGesture()
{
    if (std::exchange(m_isInGesture, false))
        OnGestureEnd.Fire({this});
}

void ZyControlValue::Change(ZyLimit limit, const std::function<bool(ZyValue&)>& change)
{
    if (!GetValue(limit))
        return;
    // A change during a drag finds the gesture open and leaves it open for the release to end. A
    // change on its own begins and ends one here.
    const bool isOwnGesture = !m_isInGesture;
    BeginGesture();
    // Who heard of the gesture may have taken the value away.
    if (ZyValue* value = GetValue(limit); value && change(*value))
    {
        Refresh();
        PostNotify();
    }
    if (isOwnGesture)
        EndGesture();
}

void ZyControlValue::ChangeUpToOther(ZyLimit limit, const std::function<bool(ZyValue&)>& change)
{
    // With limits at 0.4 and 0.5, a step of the bottom one to 0.6 is set back to 0.5, which still
    // counts as a change from 0.4. Had it been at 0.5 already, nothing would be reported. Without
    // this stop, SortLimits would exchange the two positions on the next Refresh.
    Change(limit, [&](ZyValue& value) {
        const double before = value.GetNormalized();
        const bool isChanged = change(value);
        if (!IsInterval() || GetNormalized(ZyLimit::Bottom) <= GetNormalized(ZyLimit::Top))
            return isChanged;
        value.SetNormalized(GetNormalized(limit == ZyLimit::Top ? ZyLimit::Bottom : ZyLimit::Top));
        return value.GetNormalized() != before;
    });
}

void ZyControlValue::StepValue(int steps, ZyLimit limit)
{
    if (steps != 0)
        ChangeUpToOther(limit, [steps](ZyValue& value) { return value.Step(steps); });
}

void ZyControlValue::SetNormalizedValue(double position, ZyLimit limit)
{
    // Doesn't stop at the other limit. If the bottom of an interval from 0.2 to 0.5 is set to 0.8,
    // SortLimits makes it 0.5 to 0.8.
    Change(limit, [position](ZyValue& value) { return value.SetNormalized(std::clamp(position, 0.0, 1.0)); });
}

void ZyControlValue::ResetToDefault()
{
    Change(ZyLimit::Bottom, [this](ZyValue& value) {
        const bool isChanged = value.SetDefault();
        // The top limit is reset first in this expression, so that a change of the bottom one
        // can't skip it. Both belong to one gesture.
        return (m_maxValue && m_maxValue->SetDefault()) || isChanged;
    });
}

void ZyControlValue::ChooseItem(int index)
{
    Change(ZyLimit::Bottom, [index](ZyValue& value) {
        value.SetItem(index);
        return true; // To choose the same again is an answer, too.
    });
}

void ZyControlValue::StepItem(int delta)
{
    if (!HasSteps())
        return;
    // The sum is made in 64 bits, so that a large delta can't overflow. With 5 items, one step on
    // from item 4 leads to item 0.
    ChooseItem(ZyWrap(static_cast<std::int64_t>(m_value->GetItem()) + delta, m_value->GetItemCount()));
}

void ZyControlValue::ShowValueMenu()
{
    if (!m_isMenuEnabled || !HasSteps() || m_value->GetItemCount() > mostMenuItems)
        return;
    // Replaces the popup before it, which is destroyed. The menu itself is kept after closing,
    // until another popup takes its place.
    m_popup = ZyCreateValueMenu(*this, *m_value, [this](int index) { ChooseItem(index); });
    m_popup->ShowModeless(this);
}

void ZyControlValue::EditValueAsText(ZyLimit limit)
{
    const ZyValue* edited = GetValue(limit);
    if (!edited)
        return;
    // Kept to tell an edited text from an untouched one. If 0.3333 is offered as 0.33 and
    // confirmed as it is, the value isn't rounded to 0.33.
    const ZyString offered = edited->GetText();
    auto dialog = std::make_unique<ZyEditTextDialog>(
        ZyTextPrompt{.info = ZyTranslate(limit == ZyLimit::Top ? "Enter new maximum value" : "Enter new value"),
                     .text = offered,
                     .filter = edited->GetCharFilter()});
    dialog->OnString.Connect(*this, [this, limit, offered](const ZyOnStringParams& entered) {
        // The dialog answers later, so the value is looked up again by its limit. The pointer from
        // above may be outdated by then.
        Change(limit, [&](ZyValue& value) {
            if (entered.text != offered) // Others may have changed the value meanwhile.
                value.SetText(entered.text);
            return true;
        });
    });
    // With its keyboard it is too large to be kept by every knob.
    dialog->OnClose.Connect(*this, [this, closed = dialog.get()] {
        // Another popup may have taken the place of this dialog, and must not be destroyed in its
        // stead.
        if (m_popup.get() == closed)
            m_popup.reset();
    });
    m_popup = std::move(dialog);
    m_popup->ShowModeless(this);
}

// What it shows.

void ZyControlValue::SortLimits()
{
    // Both positions are read before either is written. The value objects stay in their places and
    // only exchange positions: 0.7 and 0.3 become 0.3 and 0.7.
    const double bottom = GetNormalized(ZyLimit::Bottom), top = GetNormalized(ZyLimit::Top);
    if (!IsInterval() || bottom <= top)
        return;
    m_value->SetNormalized(top);
    m_maxValue->SetNormalized(bottom);
}

ZyString ZyControlValue::GetValueText() const
{
    if (IsInterval())
        return JoinLimits(m_value->GetText(), m_maxValue->GetText());
    return m_value ? m_value->GetText() : ZyString();
}

/// Of all that it may come to show, as far as a few texts tell. Those without a sensible end would push others away.
ZyString ZyControlValue::GetWidestText() const
{
    // Starts with the present text, which therefore counts even if it is longer than the limit
    // below.
    ZyString widest = GetValueText();
    const auto compare = [&](const ZyString& text) {
        constexpr std::size_t mostLetters = 32;
        if (text.GetLength() <= mostLetters && MeasureText(text).x > MeasureText(widest).x)
            widest = text;
    };
    constexpr int mostItems = 20;
    // Up to 20 items are all measured. With 21, or for an interval, the count is 0 and the texts
    // at both ends have to do.
    const int itemCount = HasSteps() && m_value->GetItemCount() <= mostItems ? m_value->GetItemCount() : 0;
    for (int item = 0; item < itemCount; ++item)
        compare(m_value->GetItemText(item));
    if (m_value && itemCount == 0)
        for (const double end : {0, 1})
            compare(IsInterval() ? JoinLimits(m_value->GetTextAt(end), m_maxValue->GetTextAt(end))
                                 : m_value->GetTextAt(end));
    return widest;
}

ZySize ZyControlValue::ComputeMinimalSize()
{
    return ZyContentData(GetContent()).SetText(GetWidestText()).ComputeSize(GetDrawStyle());
}

int ZyControlValue::GetReadableWidth() const
{
    const int beyond = GetStyle().GetClientRect(*this).x2 - GetBounds().x2; // Such as the margin of a knob's text.
    // A client area that ends 10 pixels beyond the bounds adds 10. One that ends within them adds
    // nothing.
    return GetStyle().ClientToControlSize(*this, MeasureText(GetWidestText())).x + std::max(0, beyond);
}

/// Where the text is too wide for its margins, it does without them.
void ZyControlValue::DrawFitting(ZyDrawer& drawer, ZyContentData content, ZyRect rect) const
{
    if (content.ComputeSize(GetDrawStyle()).x > rect.GetWidth())
    {
        // Content and rectangle are copies, so the borders are missing only in this drawing.
        content.SetBorders({0, 0});
        rect.x2 = std::min(rect.x2, GetBounds().x2);
    }
    content.Draw(drawer, rect);
}

void ZyControlValue::Refresh()
{
    // Has to come first, as the text and the span below are made from the sorted limits.
    SortLimits();
    SetContentText(GetValueText());
    // Named with its class to get the span computed here, even where a derived class overrides
    // GetValueSpan.
    const ZyValueSpan span = ZyControlValue::GetValueSpan();
    if (const ZyValueSpan shown = std::exchange(m_shownSpan, span); shown.from != span.from || shown.to != span.to)
        Invalidate();
}

ZyValueSpan ZyControlValue::GetValueSpan() const
{
    if (IsInterval())
        return {GetNormalized(ZyLimit::Bottom), GetNormalized(ZyLimit::Top)};
    return {0, GetNormalized(ZyLimit::Bottom)};
}

void ZyControlValue::Paint(ZyDrawer& drawer)
{
    // The bar is painted first, so that the text lies on top of it.
    if (m_valueBarAlpha != 0 && m_value)
        PaintValueBar(drawer);
    DrawFitting(drawer, GetContent(), GetClientRect());
}

void ZyControlValue::PaintValueBar(ZyDrawer& drawer) const
{
    ZyRect bar = GetClientRect();
    // At a position of 0.25, a client area 200 pixels wide gets a bar of 50.
    bar.x2 = bar.x1 + static_cast<int>(std::lround(m_value->GetNormalized() * (bar.x2 - bar.x1)));
    drawer.FillRectangle(bar, drawer.GetStdColor(ZyStdColor::Shape).Faded(m_valueBarAlpha), ZyColorOp::Alphablend);
}

// Descriptions and state.

void ZyControlValue::LoadFromXml(const ZyXMLItem& item)
{
    ZyControlContent::LoadFromXml(item);
    SetValue(CreateValue(item, "value"), CreateValue(item, "maxvalue"));
    // Only an interval keeps the content that was described, and never markup, which would hide its text.
    if (!IsInterval() || GetContent().HasSTML())
        SetContent(MakeBlankContent().SetText(GetValueText()));
}

void ZyControlValue::LoadState(const ZyXMLItem& state)
{
    ZyControlContent::LoadState(state);
    if (m_value)
        m_value->Load(state);
    // A state without this item resets the top limit to its default, so nothing is left of the
    // interval before.
    if (const ZyXMLItem* maxState = state.FindSubItem("MaxValue"); m_maxValue)
        maxState ? m_maxValue->Load(*maxState) : m_maxValue->SetDefault();
    Refresh();
    Notify();
}

bool ZyControlValue::StoreState(ZyXMLItem& state) const
{
    const bool isStored = ZyControlContent::StoreState(state);
    if (m_value)
        m_value->Store(state);
    if (m_maxValue)
        m_maxValue->Store(state.GetOrAddSubItem("MaxValue"));
    // The top limit needs no question of its own, as it exists only along with m_value.
    return isStored || m_value;
}
