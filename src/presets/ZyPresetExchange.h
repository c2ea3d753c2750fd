#pragma once

#include "core/ZyDateTime.h"
#include "io/network/ZyTCPClient.h"
#include "io/network/ZyWebService.h"
#include "presets/ZyPresetList.h"

/// The online exchange: adds the service's new presets to a list, and sends the user's own that were never sent.
///
/// It brings back neither what the user has deleted nor what was sent from here, whatever its name and folder are now.
/// Presets without a name or with "preset" in it stay at home, and so do folders without a name, and the names of those
/// from which nothing is sent.
struct ZyPresetExchange
{
    static constexpr int stepCount = 5;

    /// Whether a list's last exchange began more than so many days ago, or it tells of none.
    static bool IsDue(const ZyXMLItem& list, const ZyDateTime& now, int intervalDays);

    /// Waits for the network, so it belongs on a worker; the list is not locked meanwhile. Returns how many presets it
    /// added. A failure or a stop throws and changes no preset; only when nothing could be received is the attempt
    /// noted, so that the next one is not due at once.
    int Run(std::stop_token stop = {}) const;

    ZyPresetList list;
    ZyWebService service;
    ZyTCPClient::Limits limits = {.answer = 32 << 20}; ///< Its end is that of the whole exchange.
    /// Hears how many steps are done; the first is the connection. It may throw to cancel the exchange.
    std::function<void(int steps)> onProgress = [](int) {};
};
