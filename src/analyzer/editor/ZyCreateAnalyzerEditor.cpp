#include "analyzer/editor/ZyCreateAnalyzerEditor.h"

#include "analyzer/editor/ZyAnalyzerView.h"
#include "platform/ZyGuiThread.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyPluginEditor.h"

namespace
{
ZyAnalyzerView& AddView(ZyQuorlithAudioEffectPlugin& analyzer, ZyControl& parent)
{
    auto& view = parent.AddChild<ZyAnalyzerView>(analyzer);
    parent.SetOverlayControl(&view);
    return view;
}

/// The host may delete its control first.
class HostedView final : public ZyAnalyzerInterface::View
{
public:
    HostedView(ZyQuorlithAudioEffectPlugin& analyzer, ZyControl& parent)
    {
        ZyGuiThread::Call([&] { m_view = &AddView(analyzer, parent); });
    }

    ~HostedView() override
    {
        ZyGuiThread::Call([this] {
            if (m_view)
                m_view->GetParent()->RemoveChild(*m_view.Get());
        });
    }

    void ProcessUpdate() override
    {
        ZyGuiThread::Call([this] {
            if (m_view)
                m_view->ProcessUpdate();
        });
    }

private:
    ZyWeakPointer<ZyEffectView> m_view;
};
} // namespace

std::unique_ptr<ZyAnalyzerInterface::View> ZyCreateAnalyzerView(ZyQuorlithAudioEffectPlugin& analyzer,
                                                                ZyControl& parent)
{
    return std::make_unique<HostedView>(analyzer, parent);
}

std::unique_ptr<ZyEditor> ZyCreateAnalyzerEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin)
{
    const auto fill = [](ZyControl& root, ZyTarvelonAudioEffectPlugin& shell) {
        return &AddView(static_cast<ZyQuorlithAudioEffectPlugin&>(shell.GetEffect()), root);
    };
    return std::make_unique<ZyPluginEditor>(std::move(plugin), ZySize{800, 450}, fill);
}
