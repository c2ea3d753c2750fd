/*
 * Converts markup to HTML by replacing whole tags as text, so a tag with attributes or one that
 * isn't listed stays as it is.
 */
#include "richtext/ZySTML.h"

ZyString ZySTML::ConvertToHTML(ZyString markup)
{
    const auto replace = [&markup](const ZyString& tag, const ZyString& start, const ZyString& end) {
        markup.Replace("<" + tag + ">", start);
        markup.Replace("</" + tag + ">", end);
    };
    for (const ZyString tag : {"name", "shortcut", "shortcutnop", "control", "value", "range", "reference", "symbol",
                               "example", "cred", "cblue", "cgreen"})
        replace(tag, "<span class=\"" + tag + "\">", "</span>");
    // A line break has no content to close, so the end tag just disappears.
    replace("p", "<br />", "");
    replace("l1", "<h2>", "</h2>");
    replace("l2", "<h1>", "</h1>");
    replace("l3", "<h1>", "</h1>");
    return markup;
}
