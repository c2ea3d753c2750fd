// A control's attributes in a description, and the state that it is stored with.

#include "core/text/ZyEnumNames.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyDescriptionReader.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLEntities.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

namespace
{
void Read(const ZyXMLItem& item, const char* name, int& value) { value = item.GetAttributeInt(name, value); }

void Read(const ZyXMLItem& item, const char* name, bool& flag) { flag = ReadLowestBit(item, name, flag); }

template <typename Enum>
void Read(const ZyXMLItem& item, const char* name, const ZyEnumNames& names, Enum& value)
{
    if (const ZyString* text = item.FindAttribute(name))
        value = names.Parse<Enum>(*text);
}

/// Controls are named as one likes; elements are not.
ZyString MakeXMLName(const ZyString& name)
{
    std::u16string text(name);
    std::ranges::replace_if(text, ZyBreaksXMLName, u'_');
    return text.empty() ? u"_" : text;
}

} // namespace

void ZyControl::LoadFromXml(const ZyXMLItem& item)
{
    const ZyControlHold hold(*this);
    m_name = item.GetAttribute("id", m_name);
    Show(item.GetAttributeBool("visible", m_isVisible));
    Read(item, "controltype", zyControlTypeNames, m_controlType);
    Enable(item.GetAttributeBool("enabled", m_isEnabled));
    Read(item, "tabstop", m_isTabStop);
    Read(item, "font", zyStdFontNames, m_font);
    Read(item, "posx", m_position.x);
    Read(item, "posy", m_position.y);
    Read(item, "sizex", m_size.x);
    Read(item, "sizey", m_size.y);
    Read(item, "minclientsizex", m_minimalClientSize.x);
    Read(item, "minclientsizey", m_minimalClientSize.y);
    Read(item, "autodetectminimalsize", m_measuring.detectsMinimalSize);
    Read(item, "overlaycontrol", m_isFloating);
    Read(item, "adaptsize", m_measuring.adaptsSize);
    Read(item, "plastic", m_isPlastic);
    Read(item, "plasticadaptsize", m_measuring.fitsScreenAspect);
    Read(item, "collapsable", m_isCollapsable);
    SetCollapsed(item.GetAttributeBool("collapsed", m_isCollapsed));
    Read(item, "layoutratiox", m_placement.ratio.x);
    Read(item, "layoutratioy", m_placement.ratio.y);
    Read(item, "layoutsaveratio", m_measuring.savesRatio);
    Read(item, "layoutborderx", m_placement.border.x);
    Read(item, "layoutbordery", m_placement.border.y);
    if (m_parent && item.GetAttributeBool("clientlayout"))
        m_parent->SetOverlayControl(this);
    if (const ZyString* text = item.FindAttribute("layoutplacement"))
        m_placement.alignment = ZyParseAlignment(*text);
    if (const ZyString* text = item.FindAttribute("caption"))
        SetCaption(*text, ZyCaptionType::Normal);
    Read(item, "captiontype", zyCaptionTypeNames, m_captionType);
    if (item.GetAttributeBool("showhelp", true))
        m_captionButtons |= HelpButton;
    m_help = item.GetAttribute("help", m_help);
    Read(item, "useparenthelp", m_usesParentHelp);
    Read(item, "enablesavestate", m_storesState);
    Read(item, "savesubcontrolstate", m_storesChildrenState);
    Relayout();
    if (zyDescriptionReader.loadChildren)
        zyDescriptionReader.loadChildren(*this, item);
}

void ZyControl::LoadState(const ZyXMLItem& state)
{
    if (m_isCollapsable)
        SetCollapsed(state.GetAttributeBool("collapsed"));
    if (!m_storesChildrenState)
        return;
    for (const auto& item : m_captionItems)
        if (item->StoresState())
            item->SetOn(state.GetAttributeBool(MakeXMLName(item->GetName()), item->IsOn()));
    for (const auto& child : m_children)
        if (const ZyXMLItem* item = child->m_storesState ? state.FindSubItem(MakeXMLName(child->m_name)) : nullptr)
            child->LoadState(*item);
}

bool ZyControl::StoreState(ZyXMLItem& state) const
{
    bool isStored = m_isCollapsable;
    if (m_isCollapsable)
        state.SetAttribute("collapsed", m_isCollapsed ? "1" : "0");
    for (const auto& item : m_captionItems)
        if (item->StoresState())
        {
            state.SetAttribute(MakeXMLName(item->GetName()), item->IsOn() ? "1" : "0");
            isStored = true;
        }
    return (m_storesChildrenState && StoreChildren(state)) || isStored;
}

bool ZyControl::StoreChildren(ZyXMLItem& state) const
{
    bool isStored = false;
    for (const auto& child : m_children)
    {
        if (!child->m_storesState)
            continue;
        ZyXMLItem& item = state.GetOrAddSubItem(MakeXMLName(child->m_name));
        if (child->StoreState(item))
            isStored = true;
        else if (item.GetAttributes().empty() && item.GetSubItems().empty())
            state.RemoveSubItem(item);
    }
    return isStored;
}
