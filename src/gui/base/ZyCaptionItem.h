#pragma once

#include "core/text/ZyString.h"
#include "core/threads/ZyEventTarget.h"

#include <optional>

/// What a control has in its caption beside the text, such as a button. The style shows it.
class ZyCaptionItem : public ZyEventTarget
{
public:
    explicit ZyCaptionItem(ZyString name) : m_name(std::move(name)) {}

    const ZyString& GetName() const { return m_name; }
    virtual bool HasHelp() const { return false; }

    /// On or off, where that is stored with the state of the control.
    virtual std::optional<bool> GetStoredState() const { return std::nullopt; }
    virtual void SetStoredState(bool /*isOn*/) {}

private:
    ZyString m_name;
};
