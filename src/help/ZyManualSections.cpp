#include "help/ZyManualSections.h"

#include "core/text/ZyFormatter.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/windows/ZyWindow.h"
#include "io/ZyXMLEntities.h"
#include "richtext/ZySTML.h"

#include <algorithm>

namespace
{
constexpr bool largePicture = true;
constexpr std::size_t longestNameInPath = 56;

/// What a help text marks as the name of its control.
ZyString FindName(const ZyString& help)
{
    constexpr std::u16string_view tag = u"<name>";
    const auto start = help.FindNoCase(tag), end = help.FindNoCase(u"</name>");
    return start && end && *start < *end ? help.Mid(*start + tag.size(), *end - *start - tag.size()) : ZyString();
}

bool HasIcon(const ZyString& markup) { return markup.FindNoCase(u"<img icon").has_value(); }

/// A browser knows none of the style's icons.
ZyString ReplaceIcons(ZyString markup, const ZyString& replacement)
{
    while (const auto start = markup.FindNoCase(u"<img icon"))
    {
        const auto end = markup.Find(u">", *start);
        markup.RemoveRange(*start, end ? *end + 1 - *start : ZyString::toEnd).Insert(*start, replacement);
    }
    return markup;
}

ZyString ToHTML(const ZyString& markup) { return ReplaceIcons(ZySTML::ConvertToHTML(markup), "the"); }

ZyString MakeParagraph(const ZyString& help) { return help.IsEmpty() ? help : "\n<p>\n" + ToHTML(help) + "\n</p>"; }

/// The picture stands for the icon in the name, or else before the name.
ZyString MakeSmallHeading(const ZyString& name, const ZyString& picture)
{
    return "\n\n<h3>" + (HasIcon(name) ? ReplaceIcons(name, picture) : picture + "\n" + name) + "</h3>";
}

bool HasLargeHeading(const ZyControl& control)
{
    const ZyControlType type = control.GetControlType();
    const bool holdsOthers = type == ZyControlType::Window || type == ZyControlType::Panel ||
                             type == ZyControlType::Control || control.IsHelpContainer();
    return holdsOthers && std::max(control.GetCurrentSize().x, control.GetCurrentSize().y) >= 8;
}

/// What is scrolled out of sight is left out: something else is in its place.
ZyBitmap CutOut(const ZyControl& control, const ZyBitmap& window)
{
    const ZyRect& visible = control.GetVisibleRect();
    const ZyPoint corner = control.GetWindowPosition() + ZyPoint{visible.x1, visible.y1};
    const ZyRect part =
        ZyIntersect(ZyRect::FromSize(corner.x, corner.y, visible.GetWidth(), visible.GetHeight()), window.GetBounds());
    if (visible.IsEmpty() || part.IsEmpty())
        return {};
    ZyBitmap picture({part.GetWidth(), part.GetHeight()});
    for (int y = 0; y < picture.GetHeight(); ++y)
        std::copy_n(window.GetRow(part.y1 + y) + part.x1, picture.GetWidth(), picture.GetRow(y));
    return picture;
}

/// For a caption button that the style gives no control: its content alone. The ground is opaque, since blending
/// leaves transparent pixels transparent.
ZyBitmap DrawContent(const ZyControl& owner, const ZyContentData& content)
{
    ZyControlDrawStyle style(owner);
    ZyBitmap picture(content.ComputeSize(style));
    ZyDrawer drawer(picture, style);
    ZyColor ground = drawer.GetStdColor(ZyStdColor::Text).Inverted();
    ground.alpha = 255;
    drawer.FillRectangle(picture.GetBounds(), ground, ZyColorOp::Copy);
    content.Draw(drawer, picture.GetBounds());
    return picture;
}
} // namespace

bool ZyManualSections::IsPluginEditor(const ZyControl& control)
{
    return control.IsWindow() && control.GetWindow()->IsEmbedded();
}

ZyManualSections::ZyManualSections(const ZyControl& root, ZyManualPictures& pictures)
    : m_pictures(pictures), m_window(root.GetWindow()->CaptureImage()), m_explainsKinds(!root.GetWindow()->GetOwner())
{
    Describe(root);
}

void ZyManualSections::Describe(const ZyControl& control)
{
    ZyHelpDescription help;
    control.GetHelpText(help);
    AddSection(control, help.info);
    if (control.GetCaptionType() != ZyCaptionType::None)
        for (const auto& button : control.GetCaptionItems())
            AddSection(control, *button);
    if (m_explainsKinds)
        AddKind(control, help);
    for (const auto& child : control.GetChildren())
        if (child->IsVisible() && child.get() != control.GetCaptionPanel())
            Describe(*child);
}

void ZyManualSections::AddSection(const ZyControl& control, const ZyString& info)
{
    const bool isWindow = control.GetControlType() == ZyControlType::Window;
    ZyString name = FindName(info);
    if (IsPluginEditor(control) || (name.IsEmpty() && isWindow))
        name = ZyEscapeText(control.GetCaption().IsEmpty() ? control.GetName() : control.GetCaption());
    if (info.IsEmpty() && name.IsEmpty())
        return;
    if (HasLargeHeading(control))
    {
        const ZyString tag = isWindow ? "h1>" : "h2>";
        m_text += "\n\n<" + tag + ReplaceIcons(name, "") + "</" + tag + "\n" + AddPicture(control, largePicture) + "\n";
    }
    else
        m_text += MakeSmallHeading(name, AddPicture(control));
    m_text += MakeParagraph(info);
}

void ZyManualSections::AddSection(const ZyControl& owner, const ZyCaptionButton& button)
{
    const ZyString name = FindName(button.GetHelp());
    if (!button.IsVisible() || name.IsEmpty())
        return;
    const ZyControl* shown = button.GetControl();
    const ZyString picture = shown ? AddPicture(*shown)
                                   : AddPicture(DrawContent(owner, button.GetContent()),
                                                owner.GetQualifiedName(longestNameInPath) + "_" + button.GetName());
    m_text += MakeSmallHeading(name, picture) + MakeParagraph(button.GetHelp());
}

void ZyManualSections::AddKind(const ZyControl& control, const ZyHelpDescription& help)
{
    if (help.controlName.IsEmpty() || m_kinds.contains(help.controlName))
        return;
    ZyString text = "<h2>" + help.controlName + "</h2>\n\n" +
                    AddPicture(control, largePicture, ZyManualPictures::Folder::Controls) +
                    "\n\n<div class=\"controltypeinfo\">" + help.control + "</div>\n\n<ul>";
    for (const ZyString& item : help.items)
        text += "<li>" + item + "</li>\n";
    m_kinds[help.controlName] = ToHTML(text + "</ul>");
}

ZyString ZyManualSections::AddPicture(const ZyControl& control, bool isLarge, ZyManualPictures::Folder folder)
{
    return AddPicture(CutOut(control, m_window), control.GetQualifiedName(longestNameInPath), isLarge, folder);
}

ZyString ZyManualSections::AddPicture(ZyBitmap picture, const ZyString& name, bool isLarge,
                                      ZyManualPictures::Folder folder)
{
    if (picture.IsEmpty())
        return {};
    // Pages let a large one be wider than the text, and need its width to centre it.
    const ZyString attributes =
        isLarge ? ZyFormat(" align=\"center\" style=\"--width: {0}px\"", picture.GetWidth()) : ZyString();
    const ZyString address = m_pictures.Add(std::move(picture), name, folder);
    return "<img src=\"" + address + "\"" + attributes + " />";
}
