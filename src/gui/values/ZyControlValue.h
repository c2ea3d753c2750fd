#pragma once

#include "gui/base/ZyControlContent.h"
#include "io/values/ZyValue.h"

#include <functional>

/// Which of its values a control changes. One with a single value has only the bottom limit.
enum class ZyLimit
{
    Bottom,
    Top
};

/// The base of the controls that show a value as text and let the user change it. With a second value they edit an
/// interval. Without any they show nothing and change nothing.
///
/// The value is written at once; OnNotify is posted afterwards. Whoever changes it from outside calls Refresh, which
/// repaints only when there is something new to show.
class ZyControlValue : public ZyControlContent
{
public:
    ~ZyControlValue() override;

    ZyValue* GetValue(ZyLimit limit = ZyLimit::Bottom) const; ///< Null when there is none.
    void SetValue(std::unique_ptr<ZyValue> value, std::unique_ptr<ZyValue> maxValue = {});
    /// Whether it edits a single value with items to choose from.
    bool HasSteps() const;

    void SetMenuEnabled(bool isEnabled) { m_isMenuEnabled = isEnabled; }
    bool IsTextEntryEnabled() const { return m_isTextEntryEnabled; }
    void SetTextEntryEnabled(bool isEnabled) { m_isTextEntryEnabled = isEnabled; }
    /// The opacity of a bar behind the text that is as long as the value is large.
    void SetValueBarAlpha(std::uint8_t alpha);

    // What the user can do. Each of these is a gesture, and notifies when it changed the value.

    void StepValue(int steps, ZyLimit limit = ZyLimit::Bottom);
    void SetNormalizedValue(double position, ZyLimit limit = ZyLimit::Bottom);
    void ResetToDefault();
    void StepItem(int delta); ///< Behind the last item comes the first.
    /// Offers all items, unless there are too many for any screen.
    void ShowValueMenu();
    void EditValueAsText(ZyLimit limit = ZyLimit::Bottom);

    /// Fired at once before and after the user changes the value, for hosts that record it: a drag is one gesture from
    /// press to release, and so is each key, notch of the wheel or choice. A gesture may change nothing. Gestures never
    /// overlap, and each one ends, unless the control is destroyed first.
    ZyEvent<ZyEventParams> OnGestureBegin, OnGestureEnd;

    // Both have room for each value that it may come to show.

    ZySize ComputeMinimalSize() override;
    int GetReadableWidth() const override;
    void Refresh() override;
    ZyValueSpan GetValueSpan() const override;
    void Paint(ZyDrawer& drawer) override;
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    ZyControlValue(ZyString name, ZyControlType type, std::unique_ptr<ZyValue> value,
                   std::unique_ptr<ZyValue> maxValue = {});

    void DrawFitting(ZyDrawer& drawer, ZyContentData content, ZyRect rect) const;
    bool IsInterval() const { return m_value && m_maxValue; }
    double GetNormalized(ZyLimit limit) const; ///< 0 without that value.
    /// Runs a function that tells whether it changed the value: as a gesture of its own, unless one is under way.
    void Change(ZyLimit limit, const std::function<bool(ZyValue&)>& change);
    /// The same, but a limit of an interval stops at the other one, and doesn't take it along.
    void ChangeUpToOther(ZyLimit limit, const std::function<bool(ZyValue&)>& change);
    void BeginGesture();
    void EndGesture();

private:
    void SortLimits();
    ZyString GetValueText() const;
    ZyString GetWidestText() const;
    void ChooseItem(int index);
    void PaintValueBar(ZyDrawer& drawer) const;

    std::unique_ptr<ZyValue> m_value, m_maxValue;
    std::unique_ptr<ZyWindow> m_popup; ///< The last menu or text entry.
    ZyValueSpan m_shownSpan;
    std::uint8_t m_valueBarAlpha = 0;
    bool m_isMenuEnabled = true;
    bool m_isTextEntryEnabled = true;
    bool m_isInGesture = false;
};
