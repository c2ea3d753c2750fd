#include "raster/ZyColorOp.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"

ZyColorOp ZyParseColorOp(const ZyString& text)
{
    if (text.IsEmpty())
        return ZyColorOp::Alphablend;
    if (const std::optional<int> value = zyColorOpNames.Find(text))
        return static_cast<ZyColorOp>(*value);
    throw ZyException(ZyFormat("Invalid ZyColorOp identifier to parse ({0}).", text));
}
