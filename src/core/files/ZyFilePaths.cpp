#include "core/files/ZyFile.h"

#include "core/text/ZyShorten.h"
#include "core/text/ZyStringList.h"

#include <algorithm>

namespace
{
// A pair of surrogates stands for one byte b that is no UTF-8: U+10FE00 + b.
constexpr char16_t byteLead = 0xDBFF;
constexpr char16_t byteTrail = 0xDE00;

bool IsByte(std::u16string_view pair)
{
    return pair.size() >= 2 && pair[0] == byteLead && pair[1] >= byteTrail + 0x80 && pair[1] <= byteTrail + 0xFF;
}

std::size_t FindByte(std::u16string_view text)
{
    std::size_t place = text.find(byteLead);
    while (place != text.npos && !IsByte(text.substr(place)))
        place = text.find(byteLead, place + 1);
    return place;
}

/// How many bytes the first character takes, or 0 when it is no proper one.
std::size_t GetCharacterLength(std::string_view bytes)
{
    for (std::size_t length = 1; length <= 4; ++length)
    {
        const auto character = bytes.substr(0, length);
        const ZyString text(character);
        if (text.ToUTF8() == character)
            return IsByte(text) ? 0 : length;
    }
    return 0;
}

/// Behind the last separator.
std::size_t GetNameStart(const ZyString& path)
{
    const auto separator = path.FindLast(u'/');
    return separator ? *separator + 1 : 0;
}

} // namespace

std::filesystem::path ZyFile::ToNative(const ZyString& path)
{
    std::string bytes;
    std::u16string_view rest = path;
    for (std::size_t place = FindByte(rest); place != rest.npos; place = FindByte(rest))
    {
        bytes += ZyString(rest.substr(0, place)).ToUTF8() + static_cast<char>(rest[place + 1] & 0xFF);
        rest.remove_prefix(place + 2);
    }
    return bytes + ZyString(rest).ToUTF8();
}

ZyString ZyFile::FromNative(const std::filesystem::path& path)
{
    if (std::ranges::all_of(path.native(), [](unsigned char byte) { return byte < 0x80; }))
        return path.native();
    ZyString text;
    for (std::string_view bytes = path.native(); !bytes.empty();)
    {
        const std::size_t length = GetCharacterLength(bytes);
        if (length > 0)
            text += ZyString(bytes.substr(0, length));
        else
            (text += byteLead) += static_cast<char16_t>(byteTrail + static_cast<unsigned char>(bytes.front()));
        bytes.remove_prefix(std::max<std::size_t>(length, 1));
    }
    return text;
}

ZyString ZyFile::GetCurrentDirectory()
{
    std::error_code error;
    return FromNative(std::filesystem::current_path(error));
}

ZyString ZyFile::GetAbsolutePath(const ZyString& path)
{
    if (path.IsEmpty())
        return path;
    ZyString absolute = path[0] == u'/' ? path : GetCurrentDirectory() + "/" + path;
    if (absolute.GetLength() > 1 && absolute[absolute.GetLength() - 1] == u'/')
        absolute.RemoveRange(absolute.GetLength() - 1);
    return absolute;
}

ZyString ZyFile::CombinePath(const ZyString& base, const ZyString& relative)
{
    if (base.IsEmpty() || relative.IsEmpty())
        return base + relative;
    const std::filesystem::path path = ToNative(base + "/" + relative).lexically_normal();
    return path.has_relative_path() ? FromNative(path) : "/"; // Nothing but separators would stay as it is.
}

ZyString ZyFile::GetRelativePath(const ZyString& path, const ZyString& base)
{
    if (path == base)
        return {};
    const ZyStringList target = path.SplitByChar(u'/');
    const ZyStringList start = base.SplitByChar(u'/');
    const auto [ownTarget, ownStart] = std::ranges::mismatch(target, start);
    if (ownTarget == target.begin() && base != "/")
        return path;
    ZyStringList way(static_cast<std::size_t>(start.end() - ownStart), "..");
    way.insert(way.end(), ownTarget, target.end());
    return ZyJoin(way, "/");
}

ZyString ZyFile::GetDirectory(const ZyString& path)
{
    const std::size_t start = GetNameStart(path);
    const bool isInRoot = start == 1 && path.GetLength() > 1;
    return isInRoot ? "/" : path.Mid(0, start - std::min<std::size_t>(start, 1));
}

ZyString ZyFile::GetSiblingPath(const ZyString& path, const ZyString& relative)
{
    return CombinePath(GetDirectory(path), relative);
}

ZyString ZyFile::GetFileName(const ZyString& path) { return path.Mid(GetNameStart(path)); }

ZyString ZyFile::MakeFileName(ZyString name)
{
    constexpr std::size_t mostBytes = 200;
    ZyString plain;
    for (const char16_t character : name.Trim())
        if (character >= u' ' && character != u'/' && (character != u'.' || !plain.IsEmpty()))
            plain += character;
    plain = ZyCut(plain, mostBytes);
    while (plain.ToUTF8().size() > mostBytes)
        plain = ZyCut(plain, plain.GetLength() - 1);
    return plain.ToUTF8(); // Without half of a surrogate pair.
}

ZyString ZyFile::GetNameWithoutExtension(const ZyString& path)
{
    const ZyString name = GetFileName(path);
    return name.Mid(0, name.FindLast(u'.').value_or(ZyString::toEnd));
}

ZyString ZyFile::GetExtension(const ZyString& path)
{
    const ZyString name = GetFileName(path);
    const auto dot = name.FindLast(u'.');
    return dot ? name.Mid(*dot + 1) : ZyString();
}

ZyString ZyFile::RemoveExtension(const ZyString& path)
{
    const std::size_t length = GetExtension(path).GetLength();
    return length > 0 ? path.Mid(0, path.GetLength() - length - 1) : path;
}

ZyString ZyFile::AppendExtension(const ZyString& path, const ZyString& extension) { return path + "." + extension; }

ZyString ZyFile::ReplaceExtension(const ZyString& path, const ZyString& extension)
{
    return AppendExtension(path.Mid(0, GetNameStart(path)) + GetNameWithoutExtension(path), extension);
}
