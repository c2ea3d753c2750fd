#pragma once

#include "core/text/ZyString.h"

#include <stop_token>

/// Asks the web service's page for a product's newest version. Empty when it names none; throws when it can't be
/// reached or its reply is something else.
ZyString ZyFetchNewestVersion(const ZyString& page, const ZyString& product, std::stop_token stop = {});

/// Compares the numbers between the dots one by one, so that "7.9" is older than "7.10".
bool ZyIsNewerVersion(const ZyString& version, const ZyString& than);
