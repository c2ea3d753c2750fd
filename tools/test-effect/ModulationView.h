#pragma once

#include "ModulationEffect.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "modulation/editor/ZyEnvelopeEditor.h"
#include "modulation/editor/ZySignalGeneratorEditor.h"
#include "plugin/editor/ZyEffectView.h"

/// The editors of the test effect's generator and envelope. What the user edits is heard and told to the host; what the
/// host automates or loads is shown.
class ModulationView final : public ZyEffectView
{
public:
    ModulationView(ModulationEffect& effect, ZyEditReceiver& host) : ZyEffectView("Modulation")
    {
        SetStoresState(false); // The models belong to the project.
        AddLayout<ZyLayoutClient>(ZyAxis::X);
        AddEditor<ZySignalGeneratorEditor>("Generator", effect.generator, host);
        AddEditor<ZyEnvelopeEditorControl>("Envelope", effect.envelope, host);
    }

    void ProcessUpdate() override
    {
        for (const auto& update : m_updates)
            update();
    }

private:
    template <typename Editor, typename Model, typename Played>
    void AddEditor(const char* name, ZyParameterSpecial<Model, Played>& parameter, ZyEditReceiver& host)
    {
        parameter.UpdateEdited();
        // The instance outlives its editor, so the pointer needs to own nothing.
        const std::shared_ptr<Model> model(std::shared_ptr<void>(), &parameter.GetEdited());
        ZyControl& editor = ZyAddToLayout<Editor>(*this, name, model);
        editor.SetCaption(name);
        editor.OnNotify.Connect(*this, [&parameter, &host] { parameter.CommitEdit(host); });
        m_updates.emplace_back([&parameter, &editor] {
            if (parameter.UpdateEdited())
                editor.Refresh();
        });
    }

    std::vector<std::function<void()>> m_updates;
};
