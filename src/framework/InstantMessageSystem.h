// The message bus: how components that do not hold each other talk.
//
//     InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, engine::Bind<&Counter::InventoryChanged>(this));
//     InstantMessageSystem::SendMessage(Inventory::INVENTORY_CHANGED);
#pragma once
#include "engine/core/Delegate.h"

#include <string>
#include <string_view>

namespace game {

struct InstantMessageSystem {
    // Base of what a message brings along.
    struct Parameters {
        virtual ~Parameters() = default;
    };
    // Gets the sender's parameters, or none, and answers whether it handled the message.
    using InstantMessageListener = engine::Query<bool, const Parameters*>;

    // Listeners are called in the order of registration, after those that asked to be called first: of these the latest comes
    // first. False for an empty key, a missing listener and one that the key has already.
    static bool AddListener(std::string_view key, const InstantMessageListener& listener, bool callFirst = false);
    static bool RemoveListener(std::string_view key, const InstantMessageListener& listener);

    // True when at least one listener answered true. A listener that throws is logged and the others still run.
    static bool SendMessage(std::string_view key, const Parameters* parameters = nullptr);
};

// The parameters of messages that bring one text.
struct InstantMessageString final : InstantMessageSystem::Parameters {
    explicit InstantMessageString(std::string value) : Value(std::move(value)) {}
    std::string Value;
};

} // namespace game
