// A control's attributes in a description, and the state that it is stored with.

#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyControlAttributes.h"
#include "gui/base/ZyDescriptionReader.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLEntities.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

namespace
{
using Attribute = ZyAttributeTable::Attribute;

void Read(const ZyXMLItem& item, const Attribute& name, int& value) { value = item.GetAttributeInt(name, value); }

void Read(const ZyXMLItem& item, const Attribute& name, bool& flag) { flag = ZyReadLowestBit(item, name, flag); }

template <typename Enum>
void Read(const ZyXMLItem& item, const Attribute& choice, Enum& value)
{
    if (const ZyString* text = item.FindAttribute(choice))
        value = choice.choices->Parse<Enum>(*text);
}

/// Controls are named as one likes; elements are not. Unlike ZyMakeXMLName it may make one name of two, but stored
/// states have these.
ZyString GetStoredName(const ZyString& name)
{
    std::u16string text(ZyCleanXML(name));
    std::ranges::replace_if(text, ZyBreaksXMLName, u'_');
    return text.empty() ? u"_" : text;
}

} // namespace

void ZyControl::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyControlAttributes attributes;
    const ZyControlHold hold(*this);
    if (const ZyString* name = item.FindAttribute(attributes.name))
        SetName(*name);
    Show(item.GetAttributeBool(attributes.isVisible, m_isVisible));
    Read(item, attributes.controlType, m_controlType);
    Enable(item.GetAttributeBool(attributes.isEnabled, m_isEnabled));
    Read(item, attributes.isTabStop, m_isTabStop);
    Read(item, attributes.font, m_font);
    Read(item, attributes.x, m_position.x);
    Read(item, attributes.y, m_position.y);
    Read(item, attributes.width, m_size.x);
    Read(item, attributes.height, m_size.y);
    Read(item, attributes.minimalWidth, m_minimalClientSize.x);
    Read(item, attributes.minimalHeight, m_minimalClientSize.y);
    Read(item, attributes.detectsMinimalSize, m_measuring.detectsMinimalSize);
    Read(item, attributes.isFloating, m_isFloating);
    Read(item, attributes.adaptsSize, m_measuring.adaptsSize);
    Read(item, attributes.isPlastic, m_isPlastic);
    Read(item, attributes.fitsScreenAspect, m_measuring.fitsScreenAspect);
    Read(item, attributes.isCollapsable, m_isCollapsable);
    SetCollapsed(item.GetAttributeBool(attributes.isCollapsed, m_isCollapsed));
    Read(item, attributes.ratioX, m_placement.ratio.x);
    Read(item, attributes.ratioY, m_placement.ratio.y);
    Read(item, attributes.savesRatio, m_measuring.savesRatio);
    Read(item, attributes.borderX, m_placement.border.x);
    Read(item, attributes.borderY, m_placement.border.y);
    if (m_parent && item.GetAttributeBool(attributes.isClient))
        m_parent->SetOverlayControl(this);
    if (const ZyString* text = item.FindAttribute(attributes.alignment))
        m_placement.alignment = ZyParseAlignment(*text);
    if (const ZyString* text = item.FindAttribute(attributes.caption))
        SetCaption(*text, ZyCaptionType::Normal);
    Read(item, attributes.captionType, m_captionType);
    if (item.GetAttributeBool(attributes.showsHelp, true))
        m_captionButtons |= HelpButton;
    m_help = item.GetAttribute(attributes.help, m_help);
    Read(item, attributes.usesParentHelp, m_usesParentHelp);
    Read(item, attributes.storesState, m_storesState);
    Read(item, attributes.storesChildrenState, m_storesChildrenState);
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
    // Whoever hears of a loaded value may add caption buttons and controls, or delete controls.
    for (std::size_t index = 0; index < m_captionItems.size(); ++index)
        if (ZyCaptionButton& item = *m_captionItems[index]; item.StoresState())
            item.SetOn(state.GetAttributeBool(GetStoredName(item.GetName()), item.IsOn()));
    const std::vector<ZyString> names = GetStoredNames();
    std::vector<ZyWeakPointer<ZyControl>> children;
    for (const auto& child : m_children)
        children.emplace_back(child.get());
    for (std::size_t index = 0; index < children.size(); ++index)
        if (const auto& child = children[index];
            const ZyXMLItem* item = child && child->m_storesState ? state.FindSubItem(names[index]) : nullptr)
        {
            const ZyControlHold hold(child.Get());
            child->LoadState(*item);
        }
}

bool ZyControl::StoreState(ZyXMLItem& state) const
{
    bool isStored = m_isCollapsable;
    if (m_isCollapsable)
        state.SetAttribute("collapsed", m_isCollapsed ? "1" : "0");
    for (const auto& item : m_captionItems)
        if (item->StoresState())
        {
            state.SetAttribute(GetStoredName(item->GetName()), item->IsOn() ? "1" : "0");
            isStored = true;
        }
    return (m_storesChildrenState && StoreChildren(state)) || isStored;
}

/// The number of an unnamed child is another one each time, so its place stands in.
std::vector<ZyString> ZyControl::GetStoredNames() const
{
    std::vector<ZyString> names;
    int numberedCount = 0;
    for (const auto& child : m_children)
        names.push_back(child->m_isNumbered ? "unnamed" + ZyString::FromInteger(++numberedCount)
                                            : GetStoredName(child->m_name));
    return names;
}

bool ZyControl::StoreChildren(ZyXMLItem& state) const
{
    bool isStored = false;
    const std::vector<ZyString> names = GetStoredNames();
    for (std::size_t index = 0; index < m_children.size(); ++index)
    {
        const auto& child = m_children[index];
        if (!child->m_storesState)
            continue;
        ZyXMLItem& item = state.GetOrAddSubItem(names[index]);
        if (child->StoreState(item))
            isStored = true;
        else if (item.GetAttributes().empty() && item.GetSubItems().empty())
            state.RemoveSubItem(item);
    }
    return isStored;
}
