// Transactions written by hand, one a line: the kind, where it comes from, and what changes. "#" begins a comment.
//
//     ShopItem Wardrobe: coins -100, dress_red +1
//     IAP Shop: coins +500 purchased
//     Match3CompleteReward Match3Reward: stars +1, level c1_3 score 12000 stars 2
#pragma once
#include "player/Transaction.h"

#include <string>
#include <string_view>
#include <vector>

struct TransactionText {
    std::vector<game::Transaction> transactions;
    std::vector<std::string> problems; // "line 3: ..."; such lines are left out

    static TransactionText Read(std::string_view text);
};
