#pragma once

class ZyControl;

/// Marks a control as in use while it lives, and with it all that the control lies in: its ancestors, and those of the
/// control that opened its window. What is deleted while it is in use dies later, from the event loop.
///
/// The toolkit holds a control around each of its calls. A control needs a hold of its own only where it is called in
/// another way, such as by a ZyTimer of its own, and goes on after something that may delete it.
///
/// A local variable on the GUI thread.
class ZyControlHold
{
public:
    explicit ZyControlHold(ZyControl& control) : ZyControlHold(&control) {}
    explicit ZyControlHold(ZyControl* control); ///< Null holds nothing.
    ~ZyControlHold();
    ZyControlHold(const ZyControlHold&) = delete;
    ZyControlHold& operator=(const ZyControlHold&) = delete;

private:
    friend ZyControl;

    static bool IsInUse(const ZyControl& control);
    static void DestroyLater(ZyControl& control);
    static void DestroyUnused();
    static void Forget(const ZyControl& control);
};
