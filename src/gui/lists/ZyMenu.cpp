#include "gui/lists/ZyMenu.h"

#include "gui/base/ZyCaptionButton.h"
#include "gui/base/windows/ZyNativeRects.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/lists/ZyListAttributes.h"
#include "gui/lists/ZyMenuList.h"
#include "io/ZyXMLItem.h"

#include <utility>

namespace
{
ZyPoint GetMouseOnScreen()
{
    const ZyNativeEvent mouse = ZyWindowSystem::Get().GetDesktop().GetMouse();
    return {mouse.x, mouse.y};
}
} // namespace

ZyMenu::ZyMenu(ZyString name) : ZyWindow(std::move(name), Kind::Popup), m_list(AddChild<List>(*this))
{
    SetControlType(ZyControlType::NoBackground); // The list fills the window, and looks like a menu.
    SetOverlayControl(&m_list);
    OnClose.Connect(*this, [this] { LeaveChain(); });
    m_choiceMade.Connect(*this, &ZyMenu::TellChoice);
}

// Items.

ZyMenuItem& ZyMenu::AddItem(std::unique_ptr<ZyMenuItem> item) { return m_list.AddItem(std::move(item)); }

ZyMenuItem& ZyMenu::AddItem(ZyContentData content, std::int64_t id)
{
    return AddItem(std::make_unique<ZyMenuItem>(std::move(content), id));
}

ZyMenuItem& ZyMenu::AddItem(const ZyString& text, ZyImageSource icon, std::int64_t id)
{
    return AddItem(std::make_unique<ZyMenuItem>(text, std::move(icon), id));
}

ZyMenuItem& ZyMenu::AddItem(const ZyString& title, const ZyString& description, ZyImageSource icon, std::int64_t id)
{
    return AddItem(std::make_unique<ZyMenuItem>(title, description, std::move(icon), id));
}

void ZyMenu::AddSeparator()
{
    const char* line = "<tr padding=0 cellspaces=0 height=100%><td valign=center><hline hspace=0></td></tr>";
    ZyMenuItem& separator = AddItem(ZyContentData::CreateFromSTML(line).SetBorders({0, 0}), -1);
    separator.isEnabled = separator.hasCheckBox = false;
    separator.isSeparator = true;
}

void ZyMenu::RemoveAllItems()
{
    CloseSubmenu();
    m_list.RemoveAllItems();
}

int ZyMenu::GetItemCount() const { return m_list.GetItemCount(); }

ZyMenuItem& ZyMenu::GetItem(int index) const { return dynamic_cast<ZyMenuItem&>(m_list.GetItem(index)); }

ZyListBox& ZyMenu::GetList() const { return m_list; }

void ZyMenu::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyMenuItemAttributes attributes;
    m_list.LoadAttributes(item);
    m_list.SetComputeColumnCount(false); // It finds columns for its own rows.
    for (const ZyXMLItem& element : item.GetSubItems("item"))
    {
        const ZyString* icon = element.FindAttribute(attributes.icon);
        ZyMenuItem& row = AddItem(element.GetAttribute(attributes.text),
                                  icon ? attributes.icon.choices->Parse<ZyStdIcon>(*icon) : ZyImageSource(),
                                  element.GetAttribute(attributes.id).ParseInteger());
        if (element.FindSubItem("item"))
            row.MakeSubmenu().LoadFromXml(element);
    }
    m_list.SetCurrentIndex(item.GetAttributeInt(ZyListBoxAttributes().current, m_list.GetCurrentIndex()));
}

// Opening and closing.

/// Forgets the last choice, and takes the size that the items need in the owner's style.
void ZyMenu::Prepare(const ZyControl* owner, ZyPoint position)
{
    CloseSubmenu();
    m_chosenId = -1;
    m_chosenItem = nullptr;
    if (owner && owner->GetWindow())
        SetStyle(owner->GetWindow()->GetOwnStyle());
    const ZyRect screen = ZyFromNative(ZyWindowSystem::Get().GetDesktop().GetWorkArea(position.x, position.y));
    m_list.FitInto({screen.GetWidth(), screen.GetHeight()});
    m_list.Refresh();
    MeasureAgain();
    UpdateWindowLayout();
    MoveToFitScreen(position);
}

ZyModalValue ZyMenu::ShowModal(ZyControl* owner)
{
    Prepare(owner, GetMouseOnScreen());
    return ZyWindow::ShowModal(owner) == ZyModalValue::Ok ? ZyModalValue::Ok : ZyModalValue::Cancel;
}

void ZyMenu::ShowModeless(ZyControl* owner) { OpenAt(GetMouseOnScreen(), owner); }

void ZyMenu::OpenBelow(ZyCaptionButton& button, ZyControl* owner)
{
    OnClose.Connect(button, [&button] { button.SetOn(false); });
    button.SetOn(true);
    const ZyControl* const shown = button.GetControl();
    if (!shown)
        return ShowModeless(owner);
    const ZySize size = shown->GetSize();
    const ZyPoint corner = shown->ToScreen(size), centre = shown->ToScreen({size.x / 2, size.y / 2});
    Prepare(owner, centre);
    MoveToFitScreen({corner.x - GetSize().x, corner.y}, centre);
    ZyWindow::ShowModeless(owner);
}

void ZyMenu::OpenAt(ZyPoint position, ZyControl* owner)
{
    Prepare(owner, position);
    ZyWindow::ShowModeless(owner);
}

ZyMenu& ZyMenu::GetTopMenu() { return m_parentMenu ? m_parentMenu->GetTopMenu() : *this; }

ZyMenu* ZyMenu::GetCurrentSubmenu() const
{
    const int index = m_list.GetCurrentIndex();
    return m_list.IsValidIndex(index) && GetItem(index).isEnabled ? GetItem(index).GetSubmenu() : nullptr;
}

/// For an item without one, that leaves none open.
void ZyMenu::OpenCurrentSubmenu()
{
    if (GetCurrentSubmenu() == m_submenu.Get())
        return;
    CloseSubmenu();
    ZyMenu* submenu = GetCurrentSubmenu(); // Who heard of the other one's end may have changed the items.
    if (!submenu || !IsOpen())
        return;
    submenu->Prepare(this, GetPosition());
    submenu->MoveToFitScreen(PlaceSubmenu(*submenu));
    submenu->m_parentMenu = this;
    m_submenu = submenu;
    submenu->ShowBeside(*this);
}

/// To the right of the current item; to the left where it would else cover this menu.
ZyPoint ZyMenu::PlaceSubmenu(const ZyMenu& submenu) const
{
    const ZyRect screen = GetWorkArea();
    const int width = submenu.GetSize().x;
    const int right = GetPosition().x + GetSize().x, left = GetPosition().x - width;
    const bool goesLeft = right + width - 1 > screen.x2 && left >= screen.x1;
    const int rowTop = m_list.GetItemRect(m_list.GetCurrentIndex()).y1 - m_list.GetClientRect().y1;
    return {goesLeft ? left : std::min(right, screen.x2), GetPosition().y + rowTop};
}

void ZyMenu::CloseSubmenu()
{
    m_isKeyboardInSubmenu = false;
    if (ZyMenu* submenu = m_submenu.Get())
    {
        m_submenu = submenu->m_parentMenu = nullptr;
        submenu->Close();
    }
}

/// A sub-menu that closes unasked by its parent takes the whole chain along: the user has clicked somewhere else.
void ZyMenu::LeaveChain()
{
    if (ZyMenu* parent = m_parentMenu.Get())
    {
        parent->CloseSubmenu();
        parent->Close();
    }
}

// Choosing.

void ZyMenu::ChooseCurrent()
{
    const int index = m_list.GetCurrentIndex();
    if (!m_list.IsValidIndex(index) || !GetItem(index).isEnabled)
        return;
    ZyMenuItem& item = GetItem(index);
    if (item.GetSubmenu())
        return OpenCurrentSubmenu();
    ZyMenu& top = GetTopMenu();
    top.m_chosenItem = &item;
    top.m_chosenId = item.GetId();
    top.m_choiceMade.Post({{&top}, top.m_chosenItem});
    top.Close(ZyModalValue::Ok);
}

/// Runs as a handler of the menu's own, so that the menu outlives whatever the other handlers do.
void ZyMenu::TellChoice(const Choice& choice)
{
    if (choice.item)
        choice.item->OnNotify.Fire({choice.item.Get()});
    Notify();
}

// Mouse and keys.

bool ZyMenu::OnMouseMove(const ZyMouseEvent& event)
{
    if (!GetBounds().Contains(event.position))
        GetTopMenu().OnMouseBeside.Fire({{&GetTopMenu()}, ToScreen(event.position)});
    return true;
}

ZyMenu& ZyMenu::GetMenuWithKeyboard()
{
    return m_isKeyboardInSubmenu && m_submenu ? m_submenu->GetMenuWithKeyboard() : *this;
}

void ZyMenu::TakeKeyboard()
{
    m_isKeyboardInSubmenu = false;
    for (ZyMenu* parent = m_parentMenu.Get(); parent; parent = parent->m_parentMenu.Get())
        parent->m_isKeyboardInSubmenu = true;
}

bool ZyMenu::HandleKey(const ZyKeyEvent& event)
{
    switch (event.key)
    {
    case ZyKeyEnter:
    case ZyKeySpace:
        ChooseCurrent();
        return true;
    case ZyKeyEscape:
        GetTopMenu().Close();
        return true;
    case ZyKeyLeft:
    case ZyKeyRight:
        MoveSideways(event, event.key == ZyKeyLeft ? -1 : 1);
        return true;
    default:
        return m_list.MoveCurrentItem(event);
    }
}

/// Into a sub-menu, to another column, out of the menu, or along the menu bar.
void ZyMenu::MoveSideways(const ZyKeyEvent& event, int direction)
{
    if (direction > 0 && GetCurrentSubmenu())
    {
        OpenCurrentSubmenu();
        if (m_submenu)
            m_submenu->TakeKeyboard();
    }
    else if (m_list.MoveToColumnBeside(event, direction))
        return;
    else if (direction < 0 && m_parentMenu)
        m_parentMenu->CloseSubmenu();
    else
        GetTopMenu().OnSidewaysKey.Fire({{&GetTopMenu()}, direction});
}
