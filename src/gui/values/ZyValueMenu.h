#pragma once

#include "core/text/ZyStringList.h"

#include <functional>
#include <memory>
#include <vector>

class ZyControl;
class ZyValue;
class ZyWindow;

/// Splits a long list of items into families: "Sine 1" to "Sine 10" in one column, "Saw 1" to "Saw 10" in the next.
/// Returns the first item of each column; nothing for a list that is short or has no large family.
std::vector<std::size_t> ZyFindItemColumns(const ZyStringList& items);

/// A pop-up at the mouse with all items of a value, in such columns if the screen has room for them. The function gets
/// the index of the chosen item, as long as the control lives.
std::unique_ptr<ZyWindow> ZyCreateValueMenu(ZyControl& control, const ZyValue& value, std::function<void(int)> choose);
