#include "dialogs/ZyNamedStringList.h"

#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyStringList.h"

ZyString ZyNamedStringList::GetText() const
{
    const ZyString joined = ZyJoin(extensions, ";");
    return joined.IsEmpty() ? name : ZyFormat("{0} ({1})", name, joined);
}

std::vector<ZyString> ZyGetExtensions(const ZyNamedStringListArray& filters)
{
    std::vector<ZyString> all;
    for (const ZyNamedStringList& filter : filters)
        all.insert(all.end(), filter.extensions.begin(), filter.extensions.end());
    return all;
}

std::optional<ZyString> ZyGetOnlyExtension(const ZyNamedStringListArray& filters)
{
    const std::vector<ZyString> all = ZyGetExtensions(filters);
    return all.size() == 1 && !all.front().IsEmpty() ? std::optional(all.front()) : std::nullopt;
}

bool ZyHasExtension(const ZyString& name, const ZyString& extension)
{
    return ZyAreNamesEqual(ZyFile::GetExtension(name), extension);
}

ZyString ZyCompleteExtension(const ZyString& name, const ZyString& extension)
{
    return name.IsEmpty() || ZyHasExtension(name, extension) ? name : ZyFile::AppendExtension(name, extension);
}
