#pragma once

#include "gui/controls/ZyPanel.h"

class ZyLayoutCorner;
class ZyScrollBar;

/// Shows a part of a container that may be larger than itself. Along an axis without a scroll bar it shows all.
///
/// The controls to scroll are children of GetContainer. After changing them, call Refresh.
class ZyScroller : public ZyPanel
{
public:
    enum class Bars
    {
        None,
        Horizontal,
        Vertical,
        Both
    };

    explicit ZyScroller(ZyString name = {}, Bars bars = Bars::Vertical, ZyControlType type = ZyControlType::Panel);

    ZyContainer& GetContainer() const { return *m_container; }
    ZyScrollBar& GetScrollBar(ZyAxis along) const { return *ZyAt(m_bars, along); }

    void Refresh() override; ///< Measures and places the content again.
    ZySize ComputeMinimalSize() final { return ComputeMinimalView(); }
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }
    void LoadFromXml(const ZyXMLItem& item) override;

protected:
    virtual ZySize ComputeMinimalView() const;
    /// What the content needs when it is seen through a view of the given size.
    virtual ZySize MeasureContent(ZySize view) const;

    void OnStyleChanged() override;
    void UpdatePlacement() override;
    bool OnWheel(const ZyWheelEvent& event) override;
    void Reveal(const ZyControl& inner) override;

private:
    ZyScrollBar& AddScrollBar(const char* name, ZyAxis along, bool isVisible, ZyLayout& edge);
    int FitScrollBar(ZyAxis along, int view, int content);
    ZyPoint GetContentOffset() const;

    ZyLayoutCorner& m_frame;
    ZyVector2DT<ZyScrollBar*> m_bars;
    ZyContainer* m_container;
};
