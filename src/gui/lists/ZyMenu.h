#pragma once

#include "gui/base/ZyOnItemParams.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/lists/ZyMenuItem.h"

class ZyListBox;

/// A pop-up with items to choose one from. Where the screen is too low for them, it gets more columns.
///
///     m_menu = std::make_unique<ZyMenu>("EditMenu");
///     m_menu->AddItem("Copy", ZyStdIcon::ClipboardCopy, 0).OnNotify.Connect(*this, &Editor::Copy);
///     m_menu->ShowModeless(this);
///
/// A choice in a sub-menu is told by the menu at the top of the chain. Handlers may replace or destroy the menu: it
/// dies when they have returned.
class ZyMenu : public ZyWindow
{
public:
    explicit ZyMenu(ZyString name = {});

    /// Takes what one of the constructors of ZyMenuItem takes.
    ZyMenuItem& AddItem(ZyContentData content, std::int64_t id);
    ZyMenuItem& AddItem(const ZyString& text, ZyImageSource icon, std::int64_t id);
    ZyMenuItem& AddItem(const ZyString& title, const ZyString& description, ZyImageSource icon, std::int64_t id);
    ZyMenuItem& AddItem(std::unique_ptr<ZyMenuItem> item);
    void AddSeparator();
    void RemoveAllItems();
    int GetItemCount() const;
    ZyMenuItem& GetItem(int index) const; ///< Throws for an index that no item has.
    /// For the current item, check boxes and columns. Items are added through the menu only.
    ZyListBox& GetList() const;

    // Both open at the mouse. The answer is Ok after a choice, else Cancel.
    ZyModalValue ShowModal(ZyControl* owner) override;
    void ShowModeless(ZyControl* owner) override;
    /// Opens at a point of the screen, or as near to it as there is room, and returns at once.
    void OpenAt(ZyPoint position, ZyControl* owner);
    /// Opens below the button of a caption, their right edges in line; at the mouse while that button isn't shown. A
    /// switchable button is on until the menu closes.
    void OpenBelow(ZyCaptionButton& button, ZyControl* owner);

    // Both last until the menu opens again. OnNotify is posted with each choice.
    std::int64_t GetChosenId() const { return m_chosenId; } ///< -1 when nothing was chosen.
    ZyMenuItem* GetChosenItem() const { return m_chosenItem.Get(); }
    ZyMenu* GetOpenSubmenu() const { return m_submenu.Get(); }

    // What a menu bar needs to move on to its next menu. The menu at the top of the chain fires them.
    ZyEvent<ZyOnItemParams<int>> OnSidewaysKey;     ///< Left (-1) or Right (1), where it leads nowhere in the menu.
    ZyEvent<ZyOnItemParams<ZyPoint>> OnMouseBeside; ///< It moved to that point of the screen.

    /// Appends an item for each element "item"; one with such elements of its own gets a sub-menu.
    void LoadFromXml(const ZyXMLItem& item) override;

protected:
    bool OnMouseMove(const ZyMouseEvent& event) override;

private:
    class List;
    using Choice = ZyOnItemParams<ZyWeakPointer<ZyMenuItem>>;

    void Prepare(const ZyControl* owner, ZyPoint position);
    ZyMenu& GetTopMenu();
    ZyMenu& GetMenuWithKeyboard();
    ZyMenu* GetCurrentSubmenu() const;
    void OpenCurrentSubmenu();
    void CloseSubmenu();
    ZyPoint PlaceSubmenu(const ZyMenu& submenu) const;
    void TakeKeyboard();
    void LeaveChain();
    void ChooseCurrent();
    void TellChoice(const Choice& choice);
    bool HandleKey(const ZyKeyEvent& event);
    void MoveSideways(const ZyKeyEvent& event, int direction);

    List& m_list;
    ZyWeakPointer<ZyMenu> m_parentMenu, m_submenu; ///< The chain of open menus.
    bool m_isKeyboardInSubmenu = false;
    ZyWeakPointer<ZyMenuItem> m_chosenItem;
    std::int64_t m_chosenId = -1;
    ZyEvent<Choice> m_choiceMade;
};
