#pragma once

#include "parameters/ZyParameter.h"

#include <functional>
#include <memory>
#include <mutex>

/// The base of the entries in an effect's list that hold no number, so that no host sees them.
class ZyPanelParameter : public ZyParameter
{
public:
    ZyParameterType GetParameterType(int) const final { return ZyParameterType::Switch; }
    ZyString FormatValue(double) const override { return {}; }
    std::optional<double> ParseValue(const ZyString&) const final { return std::nullopt; }
    void Store(ZyXMLItem&, const ZyString&) const override {}
    void Load(const ZyXMLItem&, const ZyString&) override {}

protected:
    explicit ZyPanelParameter(ZyParameterInfo info);
};

/// Starts a group that has no switch. One with a switch is a ZyParameterBool that starts a group.
class ZyParameterGroup final : public ZyPanelParameter
{
public:
    explicit ZyParameterGroup(ZyParameterInfo info);
};

/// A button, whose function runs on the GUI thread. The host hears which of its parameters that has changed.
class ZyParameterAction final : public ZyPanelParameter
{
public:
    ZyParameterAction(ZyParameterInfo info, std::function<void()> action)
        : ZyPanelParameter(std::move(info)), m_action(std::make_shared<const std::function<void()>>(std::move(action)))
    {}

    /// The parameter may come and go, and be gone when a dialog of the function closes.
    void Run() const
    {
        const auto action = m_action;
        (*action)();
    }

private:
    const std::shared_ptr<const std::function<void()>> m_action;
};

/// A text that the user types. For every thread but the audio thread.
class ZyParameterString final : public ZyPanelParameter
{
public:
    explicit ZyParameterString(ZyParameterInfo info) : ZyPanelParameter(std::move(info)) {}

    void SetText(ZyString text);
    ZyString FormatValue(double) const override;
    void Store(ZyXMLItem& item, const ZyString& key) const override;
    void Load(const ZyXMLItem& item, const ZyString& key) override;

private:
    mutable std::mutex m_lock;
    ZyString m_text;
};
