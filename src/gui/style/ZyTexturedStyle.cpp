// Which definition a textured style has, and the measures that follow from its textures.

#include "gui/style/ZyTexturedStyle.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyControl.h"
#include "gui/style/ZyControlTextures.h"
#include "gui/style/ZyGetEmbeddedStyle.h"
#include "gui/style/ZyStyleDefinition.h"
#include "io/ZyLibraryResources.h"
#include "io/ZyStdFileStream.h"
#include "platform/ZySystem.h"

namespace
{
std::shared_ptr<const ZyStyleDefinition> ReadEmbedded()
{
    ZyMemoryStream stream = ZyMemoryStream::ReadFrom(ZyGetEmbeddedStyle());
    return std::make_shared<const ZyStyleDefinition>(stream);
}

std::shared_ptr<const ZyStyleDefinition> ReadFile(const ZyString& path)
{
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
    return std::make_shared<const ZyStyleDefinition>(file);
}

std::shared_ptr<const ZyStyleDefinition> ReadStyle(const ZyString& name, const std::optional<ZyString>& path)
{
    if (path)
        return ReadFile(*path);
    if (name != ZyStyleFiles::defaultName)
        throw ZyException(ZyFormat(ZyTranslate("The style \"{0}\" is not installed."), name), ZyErrorCode::Open);
    const auto supplied = ZyReadLibraryStyle(ZyGetLibraryResources(), ZyFile::FromNative(ZyGetOwnFile()));
    return supplied ? supplied : ReadEmbedded();
}

ZyString GetInstalledName(const ZyXMLItem& settings)
{
    const ZyString name = settings.GetAttribute("Style");
    return ZyStyleFiles::Find(name) ? name : ZyStyleFiles::defaultName;
}

void RaiseSizes(ZyStyleValues::ForType& type, const ZyStateTextures& textures)
{
    const ZySize needed = textures.GetNormal().GetNeededSize();
    type.defaultSize = ZyMax(type.defaultSize, needed);
    type.minimalSize = ZyMax(type.minimalSize, needed);
}

/// A knob is as large as the picture behind its text. Its dial grows with its height, and takes width to stay round.
/// The text moves aside for it, and only its empty border may reach beyond the knob's end.
void SizeKnob(ZyStyleValues::ForType& type, ZyRotaryTextures& knob, ZyVector2DT<double> factors, int textBorder)
{
    const auto scale = [](int length, double factor) { return static_cast<int>(length * factor); };
    knob.dial.contentOffset.x = scale(knob.dial.contentOffset.x, factors.y);
    knob.dial.border.x = std::max(scale(knob.dial.border.x, factors.y), knob.dial.contentOffset.x - textBorder);
    if (const ZySize card = knob.valueButton.GetNormal().GetImageSize(); card.x > 0)
        type.defaultSize = type.minimalSize = {scale(card.x, std::max(factors.x, factors.y)), scale(card.y, factors.y)};
}
} // namespace

ZyTexturedStyle::ZyTexturedStyle()
{
    const Definition embedded = ReadEmbedded();
    LoadDefinition(embedded, embedded->GetOwnSettings());
}

ZyTexturedStyle::ZyTexturedStyle(const ZyXMLItem& settings)
{
    for (const ZyString& name : {GetInstalledName(settings), ZyString(ZyStyleFiles::defaultName)})
    {
        try
        {
            LoadStyle(name, settings);
            return;
        }
        catch (const ZyException&)
        {
            // Nobody asked for this file just now, and the editor must open.
        }
    }
    LoadDefinition(ReadEmbedded(), settings);
}

ZyTexturedStyle::ZyTexturedStyle(ZyStream& stream) { LoadResources(stream); }

ZyTexturedStyle::~ZyTexturedStyle() = default;

template <typename Settings>
void ZyTexturedStyle::LoadStyle(const ZyString& name, const Settings& settings)
{
    const std::optional<ZyString> path = ZyStyleFiles::Find(name);
    try
    {
        LoadDefinition(ReadStyle(name, path), settings);
        m_name = name;
    }
    catch (const ZyException& failure)
    {
        if (!path)
            throw;
        throw ZyException(ZyFormat(ZyTranslate("The style file \"{0}\" could not be loaded."), *path) + " " +
                              failure.GetMessage(),
                          failure.GetCode());
    }
}

void ZyTexturedStyle::SelectStyle(const ZyString& name)
{
    if (name != m_name)
        LoadStyle(name, GetSettings());
}

std::function<void()> ZyTexturedStyle::RememberState()
{
    return [this, restore = ZyBaseStyle::RememberState(), name = m_name] {
        restore();
        m_name = name;
    };
}

void ZyTexturedStyle::StoreSettings(ZyXMLItem& item) const
{
    ZyBaseStyle::StoreSettings(item);
    item.SetAttribute("Style", m_name);
}

void ZyTexturedStyle::LoadSettings(const ZyXMLItem& item)
{
    const ZyString name = item.GetAttribute("Style") == m_name ? m_name : GetInstalledName(item);
    name == m_name ? ZyBaseStyle::LoadSettings(item) : LoadStyle(name, item);
}

void ZyTexturedStyle::LoadTextures(ZyStyleSource& source, ZyStyleValues& values)
{
    using enum ZyControlType;
    auto textures = std::make_unique<ZyControlTextures>(source.GetRoot(), source);
    for (const ZyControlType type : {Panel, Control, Edit, Menu, Button, CaptionButton, Tracker, ProgressBar,
                                     HScrollBar, VScrollBar, TabSet, MenuBar})
        RaiseSizes(values.types[type], *textures->FindBackground(type));
    RaiseSizes(values.types[TabSet], textures->tabSet.item);
    RaiseSizes(values.types[MenuBar], textures->menuBar.item);
    SizeKnob(values.types[Knob], textures->knob, source.GetSettings().sizeFactors,
             values.metrics[ZyStyleMetric::XBorderInContent]);
    // The dial of a rotator grows, too, and the text below it has to make room.
    ZyPoint& textOffset = textures->rotator.dial.contentOffset;
    textOffset = source.GetSettings().Scale(textOffset);
    m_textures = std::move(textures);
}

ZySize ZyTexturedStyle::GetBorderSize(ZyControlType type) const
{
    const ZyStateTextures* background = m_textures->FindBackground(type);
    return background ? background->border : ZySize{0, 0};
}

const ZyCaptionTextures* ZyTexturedStyle::GetCaptionTextures(const ZyControl& control) const
{
    const ZyFrameTextures* frame = m_textures->FindFrame(control.GetControlType());
    return frame ? frame->FindCaption(control.GetCaptionType()) : nullptr;
}

int ZyTexturedStyle::GetCaptionHeight(const ZyControl& control) const
{
    const ZyCaptionTextures* caption = GetCaptionTextures(control);
    if (!caption || control.GetControlType() == ZyControlType::Switcher)
        return 0;
    return caption->height + (control.IsWindow() ? 0 : caption->topBorder);
}

ZyRect ZyTexturedStyle::GetClientRect(const ZyControl& control) const
{
    const ZyControlType type = control.GetControlType();
    ZyRect client = type == ZyControlType::Rotator   ? control.GetBounds()
                    : type == ZyControlType::Tracker ? GetValueButtonRect(control)
                                                     : ZyRect();
    if (client.IsEmpty())
        client = ZyStyle::GetClientRect(control);
    const ZyStateTextures* background = m_textures->FindBackground(type);
    return ZyMove(client, background ? background->contentOffset : ZyPoint{0, 0});
}

bool ZyTexturedStyle::IsInCaption(const ZyControl& control, ZyPoint point) const
{
    const ZyCaptionTextures* caption = GetCaptionTextures(control);
    return point.y < (caption ? caption->height + caption->topBorder : GetBorderSize(control.GetControlType()).y);
}

ZySize ZyTexturedStyle::GetHeaderSize(const ZyControl& control) const
{
    const ZyCaptionTextures* caption = GetCaptionTextures(control);
    const int border = GetBorderSize(control.GetControlType()).y;
    return {0, (caption ? caption->height : border) + border};
}

ZyRect ZyTexturedStyle::MoveContentWhenPressed(const ZyControl& control, const ZyRect& content) const
{
    const ZyControlType type = control.GetControlType();
    if (!control.GetDrawState().isPressed || (type != ZyControlType::Button && type != ZyControlType::CaptionButton))
        return content;
    const ZyButtonTextures& button = type == ZyControlType::Button ? m_textures->button : m_textures->captionButton;
    return ZyMove(content, button.pressedContentMove);
}

ZyScrollBarMeasures ZyTexturedStyle::GetScrollBarMeasures(const ZyControl& bar) const
{
    const bool isHorizontal = bar.GetControlType() == ZyControlType::HScrollBar;
    return (isHorizontal ? m_textures->horizontalScrollBar : m_textures->verticalScrollBar).GetMeasures();
}

ZyTrackerMeasures ZyTexturedStyle::GetTrackerMeasures() const { return m_textures->tracker.GetMeasures(); }
