#pragma once

#include "gui/base/ZyCaptionButton.h"
#include "gui/controls/ZyButton.h"

#include <stdexcept>

/// What shows the caption button of that name in a control's own caption. Throws when nothing does.
inline ZyButton& FindCaptionButton(const ZyControl& captioned, const ZyString& name)
{
    for (const auto& description : captioned.GetCaptionItems())
        if (description->GetName() == name && description->GetControl())
            return dynamic_cast<ZyButton&>(*description->GetControl());
    throw std::runtime_error("There is no caption button \"" + name.ToUTF8() + "\".");
}

/// Clicks it also where nothing shows it, as in the plain style.
inline void ClickCaptionButton(const ZyControl& captioned, const ZyString& name)
{
    for (const auto& description : captioned.GetCaptionItems())
        if (description->GetName() == name)
            return description->Click(false);
    throw std::runtime_error("There is no caption button \"" + name.ToUTF8() + "\".");
}
