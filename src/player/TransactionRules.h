// What the kinds of transactions allow.
#pragma once
#include "player/TransactionType.h"

#include <string_view>

namespace game {

class Inventory;
struct Transaction;

// Why the rule of its type refuses a transaction; empty when it doesn't. That the player has what is spent is checked before.
std::string_view FindBrokenRule(const Transaction& transaction, const Inventory& inventory);
// False for what adverts pay for: it is always refused, and the flows go on without an entry.
bool IsCounted(TransactionType type);

} // namespace game
