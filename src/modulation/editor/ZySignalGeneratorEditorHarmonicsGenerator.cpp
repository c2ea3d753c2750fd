#include "modulation/editor/ZySignalGeneratorEditorHarmonicsGenerator.h"

#include "graphs/ZyGraphEditor.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/edits/ZyEdit.h"
#include "modulation/ZyHarmonics.h"

#include <utility>

void ZySignalGeneratorEditorHarmonicsGenerator::Picture::Show(const std::shared_ptr<const ZySampleBuffer>& sample)
{
    if (sample == shown)
        return;
    shown = sample;
    ZyAudioImageGraph::Channels channels;
    for (int channel = 0; sample && channel < sample->GetChannelCount(); ++channel)
        channels.push_back(sample->GetChannel(channel));
    graph.opacity = 200 / 255.0f;
    graph.SetSource(std::move(channels));
    graph.Invalidate();
}

ZySignalGeneratorEditorHarmonicsGenerator::ZySignalGeneratorEditorHarmonicsGenerator(
    std::shared_ptr<ZyHarmonics> harmonics, ZyValueControlKind kind)
    : ZyDialogWindow("ZySignalGeneratorHarmonicsGenerator", ZyTranslate("Harmonics generator")),
      m_harmonics(std::move(harmonics)),
      m_kind(kind)
{
    SetHelp(ZyTranslate("<name>Harmonics generator</name> is a powerful tool, that can generate various "
                        "harmonics-based timbres and even analyze a sample file and extract harmonics from it."));
    SetMinimalClientSize({740, 0});
    SetStoresChildrenState(false);
    ZyBeginRow(*this);
    AddGeneratorPanel();
    AddPostProcessorPanel();
    AddLayout<ZyLayoutClient>(ZyAxis::X);
    AddAnalyzerPanel();
    ZyButtonRow::AddCloseBar(*this);
    Refresh();
}

void ZySignalGeneratorEditorHarmonicsGenerator::AddGeneratorPanel()
{
    ZyHarmonics& settings = *m_harmonics;
    ZyControl& panel =
        ZyAddPanel(*this, "Generator", "Generator",
                   "<name>Generator panel</name> contains parameters of the harmonics generator. By touching any of "
                   "the parameters, the harmonics are changed, however only <reference>Random seed</reference> button "
                   "changes the structure completely. Other parameters can be used to tweak the results.");
    AddSetting(panel, "Harmonicity", "Harmonicity", ZyMakePercents(settings.harmonicity, -1, 0.5),
               "<name>Harmonicity</name> controls the ratio between natural harmonics and those, which sound "
               "disharmonically (despite the title \"harmonics\"). Assuming 1st harmonic is the fundamental, 2nd "
               "harmonic is 1 octave above, 4th is 2 octaves above, both can be considered very natural. 3rd harmonic "
               "is a 1 octave and 5th above the fundamental, and is still pretty harmonic, but less than octaves. 5th "
               "harmonic is 2 octaves and major 3rd above the fundamental. Such a tone may sound very disharmonic in "
               "minor scales for example. Higher harmonics are often very disharmonic and create a typical ringing "
               "timbres. <p>When harmonicity parameter is set to 100%, only octaves are allowed. By lowering the value "
               "more and more disharmonic harmonics are created and with 0% all frequencies are allowed. For values "
               "below 0% disharmonics are preferred, hence you can expect more ringing timbres.");
    AddSetting(
        panel, "Slope", "Slope", ZyMakePercents(settings.slope, -1, -0.5),
        "<name>Slope</name> defines the amount of higher harmonics compared to lower ones. When 0%, the higher "
        "harmonics have the same levels as lower ones. Typically you use values below 0%, which attenuates the higher "
        "harmonics making the resulting sound darker. Similarly values above 0% make the sound brighter.");
    AddSetting(panel, "Fullness", "Fullness", ZyMakePercents(settings.fullness, 0, 0.5),
               "<name>Fullness</name> controls the number of generated harmonics. With values around 0% the resulting "
               "timbers will contain only a few harmonics making the sound clear. Higher values increase number of "
               "harmonics making the timbre rich.");
    AddSetting(panel, "FundamentalMinimum", "Fundamental minimum", ZyMakePercents(settings.fundamentalMinimum, 0, 0.75),
               "<name>Fundamental minimum</name> controls the minimum level of the fundamental (1st harmonic). Most "
               "sounds have the fundamental very strong as it carries the pitch.");

    ZyBeginRow(panel);
    ZyButton& newSeed = ZyAddButton(panel, "NewSeed", ZyTranslate("Random seed"),
                                    "<name>Random seed button</name> generates a new series of harmonics. Pressing "
                                    "this button will create a whole new timbre.");
    newSeed.OnClick.Connect(*this, [this] {
        m_harmonics->seed = ZyRandomState::Draw();
        Regenerate();
    });
}

void ZySignalGeneratorEditorHarmonicsGenerator::AddPostProcessorPanel()
{
    ZyHarmonics& settings = *m_harmonics;
    ZyControl& panel =
        ZyAddPanel(*this, "PostProcessor", "Post-processor",
                   "<name>Post-processor panel</name> contains parameters of the harmonics post-processor. The "
                   "generator and sample analyzer first create a series of harmonics, the timbre. These harmonics are "
                   "mixed depending on the <reference>Sample ratio</reference> parameter. After that the "
                   "post-processor is engaged, which can further transform the harmonics in several ways.");
    AddSetting(panel, "Sharpen", "Sharpen", ZyMakePercents(settings.postProcessSharpen, -1),
               "<name>Sharpen</name> is a sort of soft compression/expanding unit. Values below 0% increase the level "
               "of silent harmonics, while values above 0% decrease their level.");
    AddSetting(panel, "Noise", "Noise", ZyMakePercents(settings.postProcessNoise, 0),
               "<name>Noise</name> defines amount of noise added to the timbre. Noise can make the results dirty "
               "providing much richer timbres.");
    AddSetting(panel, "Clean", "Clean", ZyMakePercents(settings.postProcessClean, 0),
               "<name>Clean</name> controls the threshold of a gate. It basically attenuates or removes harmonics "
               "below this level making the output cleaner.");
    AddSetting(panel, "Compress", "Compress", ZyMakePercents(settings.postProcessCompress, 0),
               "<name>Compress</name> reduces dynamic range of the harmonics by increasing levels of the silent ones, "
               "but keeping levels of the loud ones.");
    AddSetting(panel, "Harmonize", "Harmonize", ZyMakePercents(settings.postProcessHarmonize, 0),
               "<name>Harmonize</name> creates additional higher harmonics from existing ones. This is especially "
               "useful to transform rich dirty disharmonic timbres into similarly rich but more harmonic timbres.");
}

void ZySignalGeneratorEditorHarmonicsGenerator::AddAnalyzerPanel()
{
    ZyControl& panel =
        ZyAddPanel(*this, "SampleAnalyzer", "Sample analyzer",
                   "<name>Sample analyzer panel</name> contains parameters of the sample analyzer. If there is no "
                   "sample loaded, the sample analyzer is turned off. Note that the samples are not stored with the "
                   "plugin settings, only path to the target sample file is stored, so it can be used only on the same "
                   "computer. However generated harmonics are not destroyed until you modify the settings somehow.");
    AddSetting(
        panel, "SampleRatio", "Sample ratio", ZyMakePercents(m_harmonics->sampleRatio, 0, 1),
        "<name>Sample ratio</name> controls the ratio between the harmonics generator and the sample analyzer. When "
        "this is 0% the sample analyzer is disabled. When this is 100% the harmonics generator is disabled.");
    ZyBeginRow(panel);
    ZyButton& file = ZyAddButton(panel, "File", ZyTranslate("Load file"),
                                 "<name>Load file button</name> lets you select a sample file to analyzer.");
    file.OnClick.Connect(*this, [this] { AnalyseAudioFile(); });
    AddLog(panel);

    panel.AddLayout<ZyLayoutClient>(ZyAxis::X);
    m_levelAxis.BuildLabels(-100, 100, 50);
    ZyGraphEditor& sample =
        AddGraphEditor(panel, "Sample", "Sample",
                       "<name>Sample graph</name> shows the analyzed sample and contains a position mark which shows "
                       "the position in the sample which is analyzed and the harmonics are extracted from. You can "
                       "drag this vertical line to specify this position.");
    m_positionLine.SetValue(&m_harmonics->samplePosition);
    m_positionLine.colorIndex = ZyStdColor::Red;
    m_positionLine.OnChange.Connect(*this, [this] { Regenerate(); });
    sample.AddGraph(m_positionLine);
    sample.AddGraph(m_sample.graph);
    AddGraphEditor(panel, "SamplePeriod", "Period",
                   "<name>Period graph</name> shows the image of one period of the analyzed signal.")
        .AddGraph(m_period.graph);
}

void ZySignalGeneratorEditorHarmonicsGenerator::AddSetting(ZyControl& panel, const char* name, const char* label,
                                                           std::unique_ptr<ZyValue> value, const char* help)
{
    ZyControl& control = ZyCreateValueControl(panel, m_kind, name, label, std::move(value));
    control.SetHelp(ZyTranslate(help));
    control.OnNotify.Connect(*this, [this] {
        Regenerate();
        OnSettingChanged.Post({this});
    });
}

void ZySignalGeneratorEditorHarmonicsGenerator::AddLog(ZyControl& panel)
{
    panel.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom);
    m_log = &ZyAddToLayout<ZyMultiLineEdit>(panel, "Log");
    m_log->SetReadOnly(true);
    m_log->SetControlType(ZyControlType::Panel);
    m_log->SetMinimalLines(2);
    m_log->GetPlacement().ratio.y = 0;
}

ZyGraphEditor& ZySignalGeneratorEditorHarmonicsGenerator::AddGraphEditor(ZyControl& panel, const char* name,
                                                                         const char* caption, const char* help)
{
    auto& editor = ZyAddToLayout<ZyGraphEditor>(panel, name);
    editor.SetCaption(ZyTranslate(caption), ZyCaptionType::Small);
    editor.SetHelp(ZyTranslate(help));
    editor.SetMinimalClientSize({250, 150});
    editor.SetAxis(ZyAxis::X, {.hasLabels = false, .hasGrid = false});
    editor.SetAxis(ZyAxis::Y, {.range = {-1, 1}, .renderer = &m_levelAxis});
    return editor;
}

void ZySignalGeneratorEditorHarmonicsGenerator::AnalyseAudioFile()
{
    const std::optional<ZyString> chosen = m_loader.AskForPath(ZyTranslate("Analyse audio file"));
    if (!chosen)
        return;
    m_loader.Load(*chosen, [this, count = m_harmonics->loadCount](const ZyString& path, const auto& sample) {
        if (m_harmonics->loadCount != count) // A preset came between.
            return ReloadSample();
        m_harmonics->loadedSample = sample;
        m_harmonics->sampleFilePath = path;
        Regenerate();
    });
}

void ZySignalGeneratorEditorHarmonicsGenerator::ReloadSample()
{
    if (m_harmonics->loadedSample || m_harmonics->sampleFilePath.IsEmpty() ||
        m_harmonics->sampleFile == ZyHarmonics::SampleFile::Unreadable || m_loader.IsLoading())
        return;
    m_loader.LoadQuietly(m_harmonics->sampleFilePath, [this](const ZyString& path, const auto& sample) {
        if (path != m_harmonics->sampleFilePath) // A preset came between.
            return ReloadSample();
        const bool isNews = sample || m_harmonics->wantsOthers;
        if (sample && !m_harmonics->NeedsSample())
            m_harmonics->loadedSample = sample;
        else
            m_harmonics->TakeSample(sample);
        Refresh();
        if (isNews)
            PostNotify();
    });
}

void ZySignalGeneratorEditorHarmonicsGenerator::Regenerate()
{
    m_harmonics->wantsOthers = true;
    m_harmonics->Generate();
    Refresh();
    PostNotify();
}

void ZySignalGeneratorEditorHarmonicsGenerator::Refresh()
{
    ZyRefreshValueControls(*this);
    if (m_log->GetText() != m_harmonics->analysisStatus)
        m_log->SetText(m_harmonics->analysisStatus);
    m_sample.Show(m_harmonics->loadedSample);
    m_period.Show(m_harmonics->analysedPeriod);
    m_positionLine.Invalidate();
    ReloadSample();
}
