#include "presets/ZyPresetExchange.h"

#include "core/ZyException.h"
#include "core/text/ZyCharacters.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyHexaStream.h"
#include "io/ZyXML.h"
#include "io/ZyXMLItemTreeIterator.h"
#include "io/ZyZLibStream.h"
#include "io/crypto/ZyMD5Stream.h"
#include "io/network/ZyHTTPStream.h"
#include "presets/ZyPresetElements.h"

#include <algorithm>
#include <limits>
#include <unordered_set>

namespace
{
/// An attribute of the list: the digests of all presets that were ever sent. The service gives them back, perhaps with
/// other names, and the user may have deleted them or renamed their folders by then.
constexpr std::u16string_view sentPresets = u"SentPresets";

using Digests = std::unordered_set<ZyString>;

ZyException GetAccessError()
{
    return ZyException(ZyTranslate("Could not access the preset exchange server."), ZyErrorCode::Network);
}

/// Compression is a must here: only its check sum proves that the reply is whole.
ZyXMLItem Decode(std::span<const std::byte> digits, const std::stop_token& stop)
{
    const auto isBlank = [](std::byte byte) { return ZyIsBlank(std::to_integer<char16_t>(byte)); };
    while (!digits.empty() && isBlank(digits.front()))
        digits = digits.subspan(1);
    while (!digits.empty() && isBlank(digits.back()))
        digits = digits.first(digits.size() - 1);
    auto text = ZyMemoryStream::ReadFrom(digits);
    ZyHexaStream compressed(text);
    ZyZLibStream inflated(compressed, ZyZLibStream::Mode::Decompress);
    return ZyForeignPresets(inflated, stop).list;
}

/// Empty when nothing came, whatever the reason.
ZyXMLItem Receive(const ZyPresetExchange& exchange, const ZyWebAddress& page, const std::stop_token& stop)
try
{
    ZyHTTPStream request(stop, exchange.limits);
    request.OpenPost(page, {{"id", exchange.list.GetType()}, {"cmd", "receive"}});
    exchange.onProgress(1);
    return request.Request() ? Decode(request.GetBody(), stop) : ZyXMLItem();
}
catch (const ZyException&)
{
    return ZyXMLItem();
}

bool IsAccepted(ZyHTTPStream& request)
try
{
    return request.Request() && ZyAreNamesEqual(request.ReadRequiredLine().Trim(), u"OK");
}
catch (const ZyException&)
{
    return false;
}

void Send(const ZyPresetExchange& exchange, const ZyWebAddress& page, const ZyXMLItem& document, std::stop_token stop)
{
    ZyXMLItem data;
    ZyXML::StoreAsHexText(data, document);
    ZyHTTPStream request(std::move(stop), exchange.limits);
    request.OpenPost(page, {{"id", exchange.list.GetType()}, {"cmd", "send"}, {"data", data.GetText()}});
    if (!IsAccepted(request))
        throw GetAccessError();
}

/// With the name under which it was stored: a service may have given it another one since.
ZyString GetDigest(const ZyXMLItem& preset) { return ZyComputeMD5Text(ZyGetCompressedText(preset)); }

Digests ListDigests(const ZyXMLItem& list)
{
    Digests digests;
    for (const ZyXMLItem* const preset : ZyCollectPresets(list))
        digests.insert(GetDigest(*preset));
    return digests;
}

Digests ListSent(const ZyXMLItem& list)
{
    const auto sent = list.GetAttribute(sentPresets).SplitByChar(u' ');
    return {sent.begin(), sent.end()};
}

int GetExchangeIndex(const ZyXMLItem& preset) { return preset.GetAttributeInt(zyExchangeIndex, -1); }

/// Where the exchange after this one begins. Throws for a reply that is of no use.
int GetNextIndex(ZyXMLItem& received)
{
    int highest = 0;
    ZyXMLItemTreeIterator items(received);
    while (const ZyXMLItem* const item = items.Next())
    {
        const bool isPreset = ZyIsPreset(*item);
        if (isPreset)
            highest = std::max(highest, GetExchangeIndex(*item));
        const bool lacksName = (isPreset || ZyIsPresetFolder(*item)) && !item->HasAttribute("name");
        if (lacksName || highest == std::numeric_limits<int>::max())
            throw ZyException(ZyTranslate("The reply of the preset exchange server is damaged."), ZyErrorCode::Data);
    }
    return highest + 1;
}

/// Copies the presets that are wanted, and the folders that lead to them.
void CopyPresets(ZyXMLItem& target, const ZyXMLItem& source, const std::function<bool(const ZyXMLItem&)>& isWanted)
{
    target.SetAttributes(source.GetAttributes());
    for (const auto& item : source.GetSubItems())
        if (ZyIsPreset(*item) && isWanted(*item))
            target.AddSubItem({}).CopyFrom(*item);
        else if (ZyIsPresetFolder(*item))
        {
            ZyXMLItem folder(item->GetName());
            CopyPresets(folder, *item, isWanted);
            if (!folder.GetSubItems().empty())
                target.AddSubItem({}) = std::move(folder);
        }
}

bool AreAllNamed(const ZyXMLItem& presetOrFolder)
{
    const ZyXMLItem* const folder = presetOrFolder.GetParent();
    return !folder || (!presetOrFolder.GetAttribute("name").IsEmpty() && AreAllNamed(*folder));
}

bool IsToBeSent(const ZyXMLItem& preset)
{
    return !preset.HasAttribute(zyExchangeIndex) && !preset.GetAttribute("name").FindNoCase(u"preset") &&
           AreAllNamed(preset);
}

void NoteSent(ZyXMLItem& list, const Digests& digests)
{
    Digests sent = ListSent(list);
    ZyString text = list.GetAttribute(sentPresets);
    for (const ZyString& digest : digests)
        if (sent.insert(digest).second)
            text += " " + digest;
    list.SetAttribute(sentPresets, text);
}

/// What was added or replaced while the others were on their way waits for the next exchange.
void MarkSent(ZyXMLItem& list, const Digests& sent)
{
    for (ZyXMLItem* const preset : ZyCollectPresets(list))
        if (IsToBeSent(*preset) && sent.contains(GetDigest(*preset)))
            preset->SetAttribute(zyExchangeIndex, "0");
}

int MergeNewPresets(ZyXMLItem& list, const ZyXMLItem& received, int nextIndex, const std::stop_token& stop)
{
    const int first = list.GetAttributeInt(zyExchangeIndex);
    Digests known = ListDigests(list);
    known.merge(ListSent(list));
    ZyXMLItem news;
    CopyPresets(news, received, [&](const ZyXMLItem& preset) {
        return GetExchangeIndex(preset) >= first && !known.contains(GetDigest(preset));
    });
    list.SetAttributeInt(zyExchangeIndex, nextIndex);
    return ZyMergePresets(list, news, nextIndex, stop);
}
} // namespace

bool ZyPresetExchange::IsDue(const ZyXMLItem& list, const ZyDateTime& now, int intervalDays)
try
{
    const std::int64_t interval = std::int64_t{intervalDays} * 86400;
    return now.ToSeconds() - ZyDateTime::Parse(list.GetAttribute(zyLastExchange)).ToSeconds() > interval;
}
catch (const ZyException&)
{
    return true;
}

int ZyPresetExchange::Run(std::stop_token stop) const
{
    // A damaged one is reported before the user can cancel, and then hears of no failure.
    const int firstIndex = list.Open()->GetAttributeInt(zyExchangeIndex);
    const ZyWebAddress page = ZySplitURL(service.GetPage("zyonlinepresetexchange.php"));
    const auto noteAttempt = [start = ZyDateTime::Now().ToString()](ZyXMLItem& top) -> const ZyXMLItem& {
        if (top.GetName().IsEmpty())
            top.SetName("presets");
        top.SetAttribute(zyLastExchange, start);
        return top;
    };

    ZyXMLItem received = Receive(*this, page, stop);
    if (received.GetAttributes().empty() && received.GetSubItems().empty())
    {
        list.Change(noteAttempt);
        throw GetAccessError();
    }
    onProgress(2);
    const int nextIndex = GetNextIndex(received);

    const ZyListedItem before = list.Open();
    onProgress(3);
    ZyXMLItem own(before->GetName());
    CopyPresets(own, *before, IsToBeSent);
    ZyCompressPresets(own); // So that they come back as they are now.
    own.RemoveAttribute(sentPresets);
    noteAttempt(own);
    const Digests sent = ListDigests(own);
    onProgress(4);
    if (!sent.empty())
    {
        // Not afterwards, since the service may keep them though its answer gets lost.
        list.Change([&sent](ZyXMLItem & top) -> auto& {
            NoteSent(top, sent);
            return top;
        });
        Send(*this, page, own, stop);
    }

    int added = 0;
    list.Change([&](ZyXMLItem & top) -> auto& {
        MarkSent(top, sent);
        // Another program may have exchanged meanwhile, and have received more.
        const int index = top.GetAttributeInt(zyExchangeIndex);
        added = MergeNewPresets(top, received, index == firstIndex ? nextIndex : std::max(index, nextIndex), stop);
        return noteAttempt(top);
    });
    return added;
}
