// How the purchase of one thing ended.
#pragma once
#include "engine/core/Delegate.h"

namespace game {

enum class PurchaseResult { Cancelled, Success, WatchedAd };
using PurchaseCallback = engine::Delegate<PurchaseResult>;

} // namespace game
