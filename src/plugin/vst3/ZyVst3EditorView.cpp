#include "plugin/vst3/ZyVst3EditorView.h"

#include "core/ZyGuard.h"
#include "plugin/vst3/ZyAudioPluginVST3Adapter.h"
#include "plugin/vst3/ZyVst3Guard.h"

#include <algorithm>
#include <string_view>

using namespace Steinberg;

ZyVst3EditorView::ZyVst3EditorView(ZyAudioPluginVST3Adapter& adapter, ZyEditor& editor)
    : m_adapter(&adapter), m_editor(editor)
{}

ZyVst3EditorView::~ZyVst3EditorView() { removed(); }

tresult PLUGIN_API ZyVst3EditorView::queryInterface(const TUID id, void** object)
{
    if (!object)
        return kInvalidArgument;
    QUERY_INTERFACE(id, object, FUnknown::iid, IPlugView)
    QUERY_INTERFACE(id, object, IPlugView::iid, IPlugView)
    QUERY_INTERFACE(id, object, Linux::ITimerHandler::iid, Linux::ITimerHandler)
    *object = nullptr;
    return kNoInterface;
}

uint32 PLUGIN_API ZyVst3EditorView::release()
{
    const uint32 left = --m_references;
    if (left == 0)
    {
        m_references = 1; // A run loop may take one and give it back while the destructor leaves it.
        delete this;
    }
    return left;
}

tresult PLUGIN_API ZyVst3EditorView::isPlatformTypeSupported(FIDString type)
{
    return type && std::string_view(type) == kPlatformTypeX11EmbedWindowID ? kResultTrue : kResultFalse;
}

bool ZyVst3EditorView::IsAttached() const { return m_adapter->GetOpenView() == this; }

tresult PLUGIN_API ZyVst3EditorView::attached(void* parent, FIDString type)
{
    if (!parent || isPlatformTypeSupported(type) != kResultTrue)
        return kInvalidArgument;
    return ZyVst3Guard("ZyVst3EditorView::attached", [&] {
        if (ZyVst3EditorView* const view = m_adapter->GetOpenView())
            view->removed();
        m_editor.Open(reinterpret_cast<std::uintptr_t>(parent));
        m_adapter->SetOpenView(this);
        StartTimer();
        return kResultOk;
    });
}

tresult PLUGIN_API ZyVst3EditorView::removed()
{
    if (!IsAttached())
        return kResultFalse;
    StopTimer();
    m_adapter->SetOpenView(nullptr);
    return ZyVst3Guard("ZyVst3EditorView::removed", [&] {
        m_editor.Close();
        m_adapter->TakeEditorSize(); // It is closed, whatever it still wanted.
        m_adapter->DeliverNotices(); // The end of a gesture may be among them, and no timer comes any more.
        return kResultOk;
    });
}

void ZyVst3EditorView::StartTimer()
{
    constexpr Linux::TimerInterval milliseconds = 20;
    m_runLoop = FUnknownPtr<Linux::IRunLoop>(m_frame);
    if (!m_runLoop)
        return;
    m_runLoop->registerTimer(this, milliseconds);
    m_adapter->SetFollowing(true);
}

void ZyVst3EditorView::StopTimer()
{
    if (!m_runLoop)
        return;
    m_runLoop->unregisterTimer(this);
    m_runLoop = nullptr;
    m_adapter->SetFollowing(false);
}

void PLUGIN_API ZyVst3EditorView::onTimer()
{
    const IPtr<ZyVst3EditorView> hold(this); // The host may take everything down during any of these calls.
    ZyGuard("ZyVst3EditorView::onTimer", [this] {
        DeliverSize();
        m_adapter->FollowHost();
    });
}

void ZyVst3EditorView::DeliverSize()
{
    if (m_isResizing)
        return;
    const auto size = m_adapter->TakeEditorSize();
    if (!size || !m_frame)
        return;
    ViewRect rect{0, 0, size->width, size->height};
    m_isResizing = true;
    m_frame->resizeView(this, &rect);
    m_isResizing = false;
}

tresult ZyVst3EditorView::ProcessKey(const ZyHostKey& key)
{
    return ZyVst3Guard("ZyVst3EditorView::ProcessKey",
                       [&] { return m_editor.ProcessKey(key) ? kResultTrue : kResultFalse; });
}

tresult PLUGIN_API ZyVst3EditorView::onKeyDown(char16 character, int16 code, int16)
{
    return ProcessKey({static_cast<char32_t>(character), code, true});
}

tresult PLUGIN_API ZyVst3EditorView::onKeyUp(char16 character, int16 code, int16)
{
    return ProcessKey({static_cast<char32_t>(character), code, false});
}

tresult PLUGIN_API ZyVst3EditorView::getSize(ViewRect* size)
{
    if (!size)
        return kInvalidArgument;
    return ZyVst3Guard("ZyVst3EditorView::getSize", [&] {
        const ZyHostSize now = m_editor.GetSize();
        *size = {0, 0, now.width, now.height};
        return kResultOk;
    });
}

tresult PLUGIN_API ZyVst3EditorView::onSize(ViewRect* size)
{
    if (!size || size->getWidth() <= 0 || size->getHeight() <= 0)
        return kInvalidArgument;
    return ZyVst3Guard("ZyVst3EditorView::onSize", [&] {
        m_editor.SetSize({size->getWidth(), size->getHeight()});
        return kResultOk;
    });
}

tresult PLUGIN_API ZyVst3EditorView::setFrame(IPlugFrame* frame)
{
    StopTimer();
    m_frame = frame;
    if (IsAttached())
        StartTimer();
    return kResultOk;
}

tresult PLUGIN_API ZyVst3EditorView::checkSizeConstraint(ViewRect* rect)
{
    if (!rect)
        return kInvalidArgument;
    return ZyVst3Guard("ZyVst3EditorView::checkSizeConstraint", [&] {
        const ZyHostSize least = m_editor.GetMinimumSize();
        rect->right = std::max(rect->right, rect->left + least.width);
        rect->bottom = std::max(rect->bottom, rect->top + least.height);
        return kResultOk;
    });
}
