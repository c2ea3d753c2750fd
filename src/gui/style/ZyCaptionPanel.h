#pragma once

#include "gui/controls/ZyPanel.h"

#include <variant>

class ZyButton;

/// The buttons in the caption of its parent: those that the parent describes, and the standard ones on their right.
///
/// Presses beside the buttons go on to the parent, whose caption drags, collapses or maximizes it.
class ZyCaptionPanel final : public ZyPanel
{
public:
    /// Gives a control the panel that it needs just now, in a part of its caption. Without any button it has none.
    static void Attach(ZyControl& owner, const ZyRect& rect);

    ZyCaptionPanel();

private:
    enum class Standard
    {
        Close,
        Maximize,
        Minimize,
        Collapse,
        Help
    };
    using Source = std::variant<Standard, ZyCaptionButton*>;

    static std::vector<Source> ListButtons(const ZyControl& owner);
    void ListenToNewDescriptions();
    void Update(std::vector<Source> sources);
    void Rebuild(std::vector<Source> sources);
    void Add(Standard standard);
    void Add(ZyCaptionButton* description);
    ZyButton& AddButton(ZyString name, ZyContentData content);
    void Arrange();
    void OnDescriptionChanged();

    std::vector<Source> m_sources; ///< Of the children, from right to left.
    std::size_t m_heardCount = 0;
};
