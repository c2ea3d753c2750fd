#include "parameters/ZyAutomationAdapter.h"

ZyString JoinWithDash(const ZyString& first, const ZyString& second)
{
    return first.IsEmpty() ? second : second.IsEmpty() ? first : first + " - " + second;
}
