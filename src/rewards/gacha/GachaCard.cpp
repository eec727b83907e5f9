#include "rewards/gacha/GachaCard.h"

namespace game {

void GachaCard::Describe(engine::Describer<GachaCard>& type) {
    type.Base<Component>();
}

} // namespace game
