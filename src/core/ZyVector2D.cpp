#include "core/ZyVector2D.h"

#include "core/text/ZyFormatter.h"
#include "core/text/ZyScanner.h"

namespace
{
template <typename T>
ZyVector2DT<T> Parse(const ZyString& text, ZyScanner& (ZyScanner::*read)(T&))
{
    ZyVector2DT<T> point;
    for (const char* pattern : {"{0},{1}", "{0};{1}"})
    {
        ZyScanner scanner(pattern, text);
        ((scanner.*read)(point.x).*read)(point.y);
        if (scanner.GetCount() == 2)
            break;
    }
    return point;
}
} // namespace

ZyString ZyFormatPoint(ZyPoint point) { return ZyFormat("{0},{1}", point.x, point.y); }
ZyPoint ZyParsePoint(const ZyString& text) { return Parse<int>(text, &ZyScanner::ReadInt32); }
ZyPointF ZyParsePointF(const ZyString& text) { return Parse<double>(text, &ZyScanner::ReadDouble); }
