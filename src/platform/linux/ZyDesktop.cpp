#include "platform/ZyDesktop.h"

#include <stdexcept>

// The display's own desktop is on its way; until then there is only ZyMemoryDesktop.
std::unique_ptr<ZyDesktop> ZyDesktop::Open() { throw std::runtime_error("No desktop can be reached."); }
