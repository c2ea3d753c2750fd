#pragma once

#include <optional>

class ZyControl;
class ZyParameterList;

/// Lets the user pick one of all parameters, by groups, and returns its number; nothing unless with OK.
std::optional<int> ZySelectParameter(const ZyParameterList& parameters, int current, ZyControl* owner);
