// What a control tells about itself and about what is inside it.

#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyControl.h"

#include <algorithm>

namespace
{
ZyHelpDescription Describe(const ZyControl& control)
{
    ZyHelpDescription help;
    control.GetHelpText(help);
    return help;
}

void AppendBelow(ZyString& texts, const ZyString& text)
{
    if (!text.IsEmpty())
        texts += "<left><s/></left>" + text;
}
} // namespace

void ZyControl::GetHelpText(ZyHelpDescription& help) const
{
    if (!m_help.IsEmpty())
        help.info = m_help;
}

bool ZyControl::HasBuiltInHelp() const { return !Describe(*this).controlName.IsEmpty(); }

bool ZyControl::HasHelp() const
{
    if (!m_help.IsEmpty() || HasBuiltInHelp())
        return true;
    return !m_isHelpContainer &&
           (std::ranges::any_of(m_captionItems, [](const auto& button) { return !button->GetHelp().IsEmpty(); }) ||
            std::ranges::any_of(m_children, [](const auto& child) {
                return child->m_isVisible && (child->m_isHelpContainer || !child->m_help.IsEmpty());
            }));
}

ZyString ZyControl::CollectHelpTexts() const
{
    ZyString texts;
    if (!m_collectsHelp)
        return texts;
    for (const auto& button : m_captionItems)
        if (button->IsVisible())
            AppendBelow(texts, button->GetHelp());
    for (const auto& child : m_children)
    {
        if (!child->m_isVisible)
            continue;
        if (child->m_isHelpContainer)
            texts += child->CollectHelpTexts();
        else
            AppendBelow(texts, Describe(*child).info);
    }
    return texts;
}
