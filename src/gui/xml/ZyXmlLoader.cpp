#include "gui/xml/ZyXmlLoader.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyControlAttributes.h"
#include "gui/base/ZyDescriptionReader.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindowUpdateLock.h"
#include "gui/xml/ZyXmlCheck.h"
#include "gui/xml/ZyXmlControlChecks.h"
#include "gui/xml/ZyXmlElements.h"
#include "gui/xml/ZyXmlLayouts.h"
#include "gui/xml/ZyXmlValues.h"
#include "io/ZyXML.h"

namespace
{
/// Walks a description as the Builder will.
class Checker
{
public:
    void CheckRoot(const ZyXMLItem& root)
    {
        ZyXmlCheck check(root);
        if (!root.IsNamed("window"))
            check.Fail("A description begins with the element \"window\".");
        ZyCheckControlWith<ZyWindowAttributes>(check);
        check.RefuseTheRest();
        CheckOwner(check);
    }

private:
    void CheckOwner(const ZyXmlCheck& owner)
    {
        const ZyXmlLayout* lastLayout = nullptr;
        CheckContent(owner, lastLayout, false);
    }

    void CheckContent(const ZyXmlCheck& outer, const ZyXmlLayout*& lastLayout, bool isInLayout)
    {
        for (const ZyXMLItem* element : outer.GetOtherElements())
        {
            ZyXmlCheck check(*element);
            if (++m_count > ZyXmlLoader::mostControlsAndLayouts)
                check.Fail("There are too many controls and layouts.");
            if (const ZyXmlLayout* layout = ZyFindXmlLayout(element->GetName()))
            {
                layout->check(check);
                check.RefuseTheRest();
                CountCells(check);
                lastLayout = layout;
                CheckContent(check, lastLayout, true);
            }
            else
                CheckControl(check, isInLayout ? lastLayout : nullptr);
        }
    }

    void CheckControl(ZyXmlCheck& check, const ZyXmlLayout* layout)
    {
        const ZyXmlControl* control = ZyFindXmlControl(check.GetElement().GetName());
        if (!control)
            check.FailAsUnknown();
        control->check(check);
        CountCells(check);
        if (layout && ZyJoinsLayout(check.GetElement()))
            layout->checkPlacement(check);
        check.RefuseTheRest();
        CheckOwner(check);
    }

    void CountCells(const ZyXmlCheck& check)
    {
        const ZyXMLItem& element = check.GetElement();
        if (element.IsNamed("grid") || element.IsNamed("splitter"))
            m_cellCount += element.GetAttributeInt("columns", 1) * element.GetAttributeInt("rows", 1);
        if (m_cellCount > ZyXmlLoader::mostCells)
            check.Fail("The grids and splitters have too many cells.");
    }

    int m_count = 0, m_cellCount = 0;
};

/// Where its description names no size, a control has the one that the style gives to its kind.
void CompleteSize(ZyControl& control, const ZyXMLItem& element)
{
    constexpr ZyControlAttributes attributes;
    const ZySize own = control.GetSize(), usual = control.GetStyle().GetDefaultControlSize(control);
    control.SetSize({element.HasAttribute(attributes.width) ? own.x : usual.x,
                     element.HasAttribute(attributes.height) ? own.y : usual.y});
}

/// Adds the layouts and the children of one control.
class Builder
{
public:
    explicit Builder(ZyControl& owner) : m_owner(owner) {}

    /// Other elements are the owner's own, such as its items.
    void AddContent(const ZyXMLItem& outer, bool isInLayout)
    {
        for (const auto& element : outer.GetSubItems())
        {
            if (const ZyXmlLayout* layout = ZyFindXmlLayout(element->GetName()))
                AddLayout(*layout, *element);
            else if (const ZyXmlControl* control = ZyFindXmlControl(element->GetName()))
                AddControl(*control, *element, isInLayout);
        }
    }

private:
    void AddLayout(const ZyXmlLayout& kind, const ZyXMLItem& element)
    {
        m_lastKind = &kind;
        m_lastLayout = &kind.add(m_owner, element);
        ZyReadLayoutSpaces(*m_lastLayout, element);
        AddContent(element, true);
    }

    void AddControl(const ZyXmlControl& kind, const ZyXMLItem& element, bool isInLayout)
    {
        // Stored state finds a control by its name, so one without an "id" gets the same name each time.
        ZyControl& control = m_owner.AddChild(kind.create(ZyFormat("{0}{1}", kind.name, ++m_controlCount)));
        control.LoadFromXml(element);
        CompleteSize(control, element);
        if (isInLayout && ZyJoinsLayout(element))
            m_lastKind->place(*m_lastLayout, control, element);
    }

    ZyControl& m_owner;
    const ZyXmlLayout* m_lastKind = nullptr;
    ZyLayout* m_lastLayout = nullptr;
    int m_controlCount = 0;
};

void LoadChildren(ZyControl& owner, const ZyXMLItem& element) { Builder(owner).AddContent(element, false); }

/// Whoever links the loader has it from the start, so that a control reads its element the same way every time.
[[maybe_unused]] const bool isInstalled = [] {
    zyDescriptionReader = {LoadChildren, ZyCreateDescribedValue};
    return true;
}();
} // namespace

void ZyXmlLoader::Load(ZyControl& window, const ZyXMLItem& description)
{
    Checker().CheckRoot(description);
    {
        // While only some of the controls are there, an open window would shrink to what they need.
        std::optional<ZyWindowUpdateLock> lock;
        if (window.GetWindow())
            lock.emplace(*window.GetWindow());
        window.LoadFromXml(description);
    }
    window.InvalidateMinimalSize();
}

void ZyXmlLoader::LoadFile(ZyControl& window, const ZyString& path)
{
    try
    {
        Load(window, ZyXML::ReadFile(path));
    }
    catch (const ZyException& failure)
    {
        throw ZyException(path + ": " + failure.GetMessage(), failure.GetCode());
    }
}
