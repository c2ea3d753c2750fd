#include "gui/lists/ZyMenuItem.h"

#include "gui/lists/ZyMenu.h"
#include "richtext/ZyFormatMarkup.h"
#include "richtext/ZySTML.h"

namespace
{
ZyContentData MakeRow(ZyImageSource icon, const ZyString& textCell)
{
    const char* image = icon.IsEmpty() ? "" : "<img number=0 align=center valign=center>";
    const char* gap = "<td width=1></td>";
    ZySTML row = ZySTML::CreateAsFarAsPossible(ZyString("<tr padding=0 cellspaces=0 height=100%>"
                                                        "<td valign=center width=MaxStdIconSizeX padding=3>") +
                                               image + "</td>" + gap + textCell + gap + "</tr>");
    row.SetImage(0, std::move(icon));
    return ZyContentData().SetSTML(std::move(row)).SetBorders({0, 0});
}
} // namespace

ZyMenuItem::ZyMenuItem(ZyContentData content, std::int64_t id) : ZyListBoxItem(std::move(content), id) {}

ZyMenuItem::ZyMenuItem(const ZyString& text, ZyImageSource icon, std::int64_t id)
    : ZyMenuItem(MakeRow(std::move(icon), "<td valign=center>" + text + "</td>"), id)
{}

ZyMenuItem::ZyMenuItem(const ZyString& title, const ZyString& description, ZyImageSource icon, std::int64_t id)
    : ZyMenuItem(MakeRow(std::move(icon),
                         "<td valign=center autosize=1 padding=1>" + ZyMakeTitledMarkup(title, description) + "</td>"),
                 id)
{}

ZyMenuItem::~ZyMenuItem() = default;

ZyMenu& ZyMenuItem::MakeSubmenu()
{
    m_submenu = std::make_unique<ZyMenu>();
    return *m_submenu;
}
