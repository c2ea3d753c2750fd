#pragma once

#include "gui/style/editor/ZyStyleWindow.h"

class ZyListBox;
class ZyTexturedStyle;

/// The style window that users see: the installed styles, the two size factors and the main colours.
class ZyTexturedStyleConfiguration final : public ZyStyleWindow
{
public:
    explicit ZyTexturedStyleConfiguration(ZyTexturedStyle& style);

private:
    ZyControl& AddWarning();
    ZyControl& AddStyleList();
    ZyControl& AddSizePanel();
    ZyControl& AddColorPanel();
    void AddSizeSlider(ZyControl& panel, ZyString name, const ZyString& label, ZyAxis axis);
    void SelectStyle();
    void MarkPresentStyle();

    ZyTexturedStyle& m_textured;
    std::vector<ZyString> m_names;
    ZyListBox* m_styles = nullptr;
};
