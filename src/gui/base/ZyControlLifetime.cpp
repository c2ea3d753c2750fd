// How a control ends: at once, or after the calls that still use it.

#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyContentData.h"
#include "gui/base/ZyControl.h"
#include "platform/ZyTimer.h"

ZyControl::~ZyControl()
{
    if (m_life)
        *m_life = {nullptr, true};
    ZyControlHold::Forget(*this);
    m_timer.reset();
    SetPartner(nullptr);
    if (m_partnerOf)
        m_partnerOf->m_partner = nullptr;
    m_layouts.clear();
    m_children.clear();
    LeaveParent();
}

void* ZyControl::operator new(std::size_t size) { return ::operator new(size); }

void ZyControl::operator delete(void* memory) { ::operator delete(memory); }

void ZyControl::operator delete(ZyControl* control, std::destroying_delete_t)
{
    if (!control)
        return;
    if (!ZyControlHold::IsInUse(*control))
    {
        if (control->IsWindow())
            control->Retire(); // It stores its state, which takes the whole object.
        void* const memory = dynamic_cast<void*>(control);
        control->~ZyControl();
        return ::operator delete(memory);
    }
    control->MarkTreeDeleted();
    control->Retire();
    ZyControlHold::DestroyLater(*control);
}

void ZyControl::MarkTreeDeleted()
{
    m_isDeleted = true;
    if (m_life)
        m_life->isDeleted = true;
    m_timer.reset();
    for (const auto& child : m_children)
        child->MarkTreeDeleted();
}

/// Mostly the control was taken out of its tree before it was deleted.
void ZyControl::Retire()
{
    LeaveParent();
    SetWindow(nullptr);
}

std::shared_ptr<const ZyControlLife> ZyControl::GetLife() const
{
    if (!m_life)
        m_life = std::make_shared<ZyControlLife>(const_cast<ZyControl*>(this), m_isDeleted);
    return m_life;
}

ZyEventTarget::Handler ZyControl::WrapHandler(Handler handler)
{
    return [this, handler = std::move(handler)](const void* params) {
        if (m_isDeleted)
            return;
        const ZyControlHold hold(*this);
        handler(params);
    };
}

void ZyControl::CollectTree(std::vector<ZyWeakPointer<ZyControl>>& controls)
{
    controls.emplace_back(this);
    for (const auto& child : m_children)
        child->CollectTree(controls);
}

/// Calls a function for the control and all inside it, parents first. It may add and delete controls: those are passed
/// over.
void ZyControl::ForEachInTree(const std::function<void(ZyControl&)>& function)
{
    std::vector<ZyWeakPointer<ZyControl>> controls;
    CollectTree(controls);
    for (const auto& control : controls)
        if (control)
        {
            const ZyControlHold hold(*control);
            function(*control);
        }
}
