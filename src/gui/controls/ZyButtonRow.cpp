#include "gui/controls/ZyButtonRow.h"

#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"

ZyButtonRow::ZyButtonRow(ZyControl& window)
    : m_window(window), m_layout(window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom))
{
    window.MoveLastLayoutTo(0);
    m_layout.SetStaysInView(true);
}

ZyButton& ZyButtonRow::Add(std::unique_ptr<ZyButton> button)
{
    ZyButton& added = m_window.AddChild(std::move(button));
    m_layout.AddControl(added);
    return added;
}

ZyButton& ZyButtonRow::Add(ZyString name, ZyContentData content, ZyModalValue answer)
{
    ZyButton& button = Add(std::make_unique<ZyButton>(std::move(name), std::move(content)));
    button.SetModalValue(answer);
    return button;
}

ZyButton& ZyButtonRow::AddOkCancelBar(ZyControl& window, bool hasCancel)
{
    ZyButtonRow row(window);
    ZyButton& ok = row.Add(std::make_unique<ZyButton>("okbutton", ZyButton::Kind::Ok));
    ok.SetMinimalClientSize({0, 20});
    ok.SetDefaultButton();
    if (hasCancel)
        row.Add(std::make_unique<ZyButton>("cancelbutton", ZyButton::Kind::Cancel));
    return ok;
}

void ZyButtonRow::AddCloseBar(ZyControl& window)
{
    ZyButtonRow(window).Add(std::make_unique<ZyButton>("closebutton", ZyButton::Kind::Close)).SetDefaultButton();
}

void ZyButtonRow::AddOkCancelButtons(ZyControl& window)
{
    ZyButtonRow row(window);
    row.Add("buttonok", ZyStdIcon::Ok, ZyModalValue::Ok);
    row.Add("buttoncancel", ZyStdIcon::Cancel, ZyModalValue::Cancel);
}
