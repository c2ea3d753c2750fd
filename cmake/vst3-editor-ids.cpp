// The identities of the interfaces between a VST 3 editor and its host. The SDK declares them, and leaves it to whoever
// uses them to define them.

#include <pluginterfaces/gui/iplugview.h>

namespace Steinberg
{
DEF_CLASS_IID(IPlugView)
DEF_CLASS_IID(IPlugFrame)
namespace Linux
{
DEF_CLASS_IID(IEventHandler)
DEF_CLASS_IID(ITimerHandler)
DEF_CLASS_IID(IRunLoop)
} // namespace Linux
} // namespace Steinberg
