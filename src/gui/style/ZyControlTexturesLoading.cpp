// Reading the textures of each kind of control from a style definition.

#include "core/ZyException.h"
#include "gui/style/ZyControlTextures.h"
#include "gui/style/ZyStyleAttributes.h"
#include "gui/style/ZyStyleDefinition.h"

namespace
{
template <typename Textures = ZyStateTextures>
Textures Read(const ZyXMLItem& parent, const char* name, ZyStyleSource& source)
{
    return Textures(ZyGetStyleElement(parent, name), source);
}

ZyStateTextures ReadOptional(const ZyXMLItem& parent, const char* name, ZyStyleSource& source)
{
    return parent.FindSubItem(name) ? Read(parent, name, source) : ZyStateTextures();
}

int ReadRequiredLength(const ZyXMLItem& item, const char* name)
{
    ZyGetStyleText(item, name);
    return ZyReadStyleLength(item, name);
}

/// A style may do without rotators and knobs.
ZyRotaryTextures ReadRotary(const ZyXMLItem& root, const char* name, ZyStyleSource& source)
{
    try
    {
        return Read<ZyRotaryTextures>(root, name, source);
    }
    catch (const ZyException&)
    {
        return {};
    }
}

void Enlarge(int& length, const ZyStyleSettings& settings) { length = std::max(length, settings.Scale({0, length}).y); }

/// Captions grow with their font. They never shrink, since their buttons don't.
void Enlarge(ZyCaptionTextures& caption, const ZyStyleSettings& settings)
{
    for (int* length : {&caption.height, &caption.barHeight, &caption.topMargin, &caption.bottomMargin})
        Enlarge(*length, settings);
    for (std::optional<ZyTexture>& texture : caption.bar.textures)
        if (texture)
            Enlarge(texture->size.y, settings);
}
} // namespace

ZyCaptionTextures::ZyCaptionTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : bar(item, source),
      textColor(ZyReadColor(item, "captiontextcolor", ZyColor::FromRGB(0xFFFFFF))),
      textOp(ZyReadStyleColorOp(item, "captiontextop", ZyColorOp::Alphablend)),
      font(zyStdFontNames.Parse<ZyStdFont>(item.GetAttribute("captionfont"))),
      height(ReadRequiredLength(item, "captionheight")),
      topBorder(ZyReadStyleOffset(item, "topborder")),
      barHeight(ZyReadStyleLength(item, "captionimageheight", height)),
      textOffset(ZyReadStyleOffset(item, "captiontextoffset")),
      leftMargin(ZyReadStyleOffset(item, "contentleftborder")),
      topMargin(ZyReadStyleOffset(item, "contenttopborder")),
      rightMargin(ZyReadStyleOffset(item, "contentrightborder")),
      bottomMargin(ZyReadStyleOffset(item, "contentbottomborder")),
      keepsBackgroundBelow(item.GetAttributeBool("backgroundundercaption")),
      centersText(item.GetAttributeBool("centertext", true))
{
    Enlarge(*this, source.GetSettings());
}

ZyFrameTextures::ZyFrameTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : background(Read(item, "image", source)),
      smallCaption(Read<ZyCaptionTextures>(item, "smallcaption", source)),
      normalCaption(Read<ZyCaptionTextures>(item, "normalcaption", source)),
      largeCaption(Read<ZyCaptionTextures>(item, "largecaption", source))
{}

ZyButtonTextures::ZyButtonTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : background(Read(item, "image", source)), pressedContentMove(ZyReadStyleOffsets(item, "contentmove"))
{}

ZyCheckBoxTextures::ZyCheckBoxTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : background(Read(item, "image", source)),
      on(Read(item, "on", source)),
      off(Read(item, "off", source)),
      grayed(Read(item, "grayed", source))
{}

ZySliderTextures::ZySliderTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : background(Read(item, "image", source)),
      selector(Read(item, "selector", source)),
      isSelectorOverlay(item.GetAttributeBool("selectoroverlay")),
      border(ZyReadStyleOffset(item, "bordersize"))
{
    if (!item.GetAttributeBool("enablevaluebutton"))
        return;
    valueButton = Read(item, "valuebutton", source);
    const int width = valueButton->GetNormal().GetNeededSize().x;
    const ZySize scaled = source.GetSettings().Scale({width, width});
    valueButtonWidth = std::max({width, scaled.x, scaled.y});
}

ZyRotaryTextures::ZyRotaryTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : dial(ReadOptional(item, "image", source)),
      pointer(ReadOptional(item, "selector", source)),
      valueButton(ReadOptional(item, "valuebutton", source)),
      factor(source.GetSettings().sizeFactors.y)
{
    baseAngle = ZyReadStyleFraction(item, "baseangle", baseAngle);
    pointerDistance = ZyReadStyleFraction(item, "selectorratio", pointerDistance);
}

ZyScrollBarTextures::ZyScrollBarTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : background(Read(item, "image", source)),
      thumb(Read(item, "locator", source)),
      arrowLength(ReadRequiredLength(item, "arrowsize"))
{}

ZyItemTextures::ZyItemTextures(const ZyXMLItem& element, ZyStyleSource& source)
    : background(Read(element, "image", source)),
      item(Read(element, "item", source)),
      selectedItem(Read(element, "selecteditem", source))
{}

ZyRowTextures::ZyRowTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : selector(Read(item, "selector", source)), selectedItem(Read(item, "selecteditem", source))
{}

ZyControlTextures::ZyControlTextures(const ZyXMLItem& root, ZyStyleSource& source)
    : window(Read<ZyFrameTextures>(root, "window", source)),
      panel(Read<ZyFrameTextures>(root, "panel", source)),
      control(Read<ZyFrameTextures>(root, "control", source)),
      edit(Read<ZyFrameTextures>(root, "edit", source)),
      menu(Read<ZyFrameTextures>(root, "menu", source)),
      button(Read<ZyButtonTextures>(root, "button", source)),
      captionButton(Read<ZyButtonTextures>(root, "captionbutton", source)),
      checkBox(Read<ZyCheckBoxTextures>(root, "checkbox", source)),
      radioButton(Read<ZyCheckBoxTextures>(root, root.FindSubItem("radiobutton") ? "radiobutton" : "checkbox", source)),
      tracker(Read<ZySliderTextures>(root, "tracker", source)),
      progressBar(Read<ZySliderTextures>(root, "progressbar", source)),
      rotator(ReadRotary(root, "rotator", source)),
      knob(ReadRotary(root, "knob", source)),
      horizontalScrollBar(Read<ZyScrollBarTextures>(root, "hscrollbar", source)),
      verticalScrollBar(Read<ZyScrollBarTextures>(root, "vscrollbar", source)),
      tabSet(Read<ZyItemTextures>(root, "tabset", source)),
      menuBar(Read<ZyItemTextures>(root, "menubar", source)),
      listRows(Read<ZyRowTextures>(root, "listcontrol", source)),
      menuRows(Read<ZyRowTextures>(root, "menu", source)),
      verticalSplitter(Read(ZyGetStyleElement(root, "splitter"), "vimage", source)),
      horizontalSplitter(Read(ZyGetStyleElement(root, "splitter"), "himage", source))
{
    if (root.FindSubItem("focus"))
        focus = Read(root, "focus", source);
    const ZyXMLItem& check = ZyGetStyleElement(root, "controlcheckbox");
    const auto copyIcon = [&](const char* name) { return source.CopyPicture(ZyGetStyleText(check, name)); };
    checkIcons = {copyIcon("iconoff"), copyIcon("iconon"), copyIcon("icongrayed")};
    checkIconOpacity = ZyReadStyleByte(check, "alpha", 255);

    const ZyXMLItem& tree = ZyGetStyleElement(root, "treecontrol");
    treeLineColor = ZyReadColor(tree, "linecolor", ZyColor::FromRGB(0x000000, 0xA0));
    treeFillColor = ZyReadColor(tree, "fillcolor", ZyColor::FromRGB(0xC0C0C0, 0xC0));
    treeSignInset = ZyReadStyleOffset(tree, "parentcrossoffset", 3);
    Enlarge(treeSignInset, source.GetSettings());
}
