#include "help/ZyHelpPage.h"

#include "core/text/ZyTranslate.h"
#include "gui/base/ZyControl.h"

namespace
{
constexpr const char* helpTags = "<tagset name=name><b><clight></tagset>"
                                 "<tagset name=shortcut><p><cblue></tagset>"
                                 "<tagset name=shortcutnop><cblue></tagset>"
                                 "<tagset name=control><cblue></tagset>"
                                 "<tagset name=value><cblue></tagset>"
                                 "<tagset name=reference><cblue></tagset>"
                                 "<tagset name=symbol><cblue></tagset>"
                                 "<tagset name=example><i></tagset>"
                                 "<tagset name=range><cblue></tagset>";

constexpr const char* emptyLine = "<left><s/></left>";

constexpr const char* hint = "Move mouse cursor on a control and press F1 to get detailed info about it. If the F1 key "
                             "is captured by another application, try using Ctrl+F1, Shift+F1 or another combination.";

/// On a faint bar: an inverted one would be the brightest thing on the screen.
ZyString MakeTitle(const char* title)
{
    return "<center fillalpha=18 singleline=1><l2>" + ZyTranslate(title) + "</l2></center>";
}

ZyString DescribeMeaning(const ZyHelpDescription& help, const ZyControl& control)
{
    ZyString markup = help.info.IsEmpty() ? ZyString() : emptyLine + help.info;
    if (const ZyString inside = control.CollectHelpTexts(); !inside.IsEmpty())
        markup += inside + "<p/><p><i>" + ZyTranslate(hint) + "</i></p>";
    return markup;
}

ZyString DescribeUsage(const ZyHelpDescription& help)
{
    if (help.control.IsEmpty() && help.items.empty())
        return {};
    ZyString markup = MakeTitle("General control usage") + "<tr><td><left></left>" + help.control;
    for (const ZyString& item : help.items)
        markup += "<li>" + item + "</li>";
    return markup + "</td></tr>";
}
} // namespace

ZyHelpPage ZyHelpPage::Compose(ZyControl& target)
{
    ZyHelpDescription help;
    ZyControl* control = &target;
    for (; control->UsesParentHelp() && control->GetParent(); control = control->GetParent())
        control->GetHelpText(help);
    control->GetHelpText(help);

    const ZyString meaning = DescribeMeaning(help, *control), usage = DescribeUsage(help);
    const bool hasBoth = !meaning.IsEmpty() && !usage.IsEmpty();
    const ZyString body = hasBoth ? MakeTitle("Control meaning") + meaning + "<p/>" + usage : meaning + usage;
    return {*control, body.IsEmpty() ? body : helpTags + body};
}
