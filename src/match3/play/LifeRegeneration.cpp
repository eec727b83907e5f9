/*
 * Works out from saved times how many lives came back and how far the start moves, counting rapid
 * and normal time separately.
 */
#include "match3/play/LifeRegeneration.h"

#include <algorithm>

namespace game {

LifeRegeneration LifeRegeneration::Calculate(int64_t start, int64_t now, int64_t rate, int64_t missingLives,
                                             LifeModificationData& data) {
    const int64_t rapidRate = rate / 2;
    int64_t elapsed = now - start;
    LifeRegeneration result;
    if (data.RapidRechargeEndTime > now) {
        result.lives = elapsed / rapidRate;
        result.seconds = result.lives * rapidRate;
    } else {
        if (data.ModifiedLifeRegenerationStartTime) {
            data.ModifiedLifeRegenerationStartTime = false;
            const int64_t rapidTime = data.RapidRechargeEndTime - std::max(data.RapidRechargeActivationTime, start);
            if (rapidTime >= 1) {
                // At a rate of 100, 120 rapid seconds give 2 lives and move the start by 80; the
                // 40 left stand for 20 rapid seconds.
                result.lives = rapidTime / rapidRate;
                // What is left of the rapid time counts twice from now on.
                result.seconds = 2 * result.lives * rapidRate - rapidTime;
                const int64_t timeBefore = data.RapidRechargeActivationTime - start;
                if (timeBefore > 0 && timeBefore < rapidRate)
                    result.seconds -= timeBefore;
                // The rapid time is dealt with; the rest counts at the normal rate.
                elapsed -= rapidTime;
            }
        }
        if (elapsed >= 1) {
            const int64_t lives = elapsed / rate;
            result.lives += lives;
            result.seconds += lives * rate;
        }
    }
    // The seconds stay uncut, so time beyond the cap is not paid out later.
    result.lives = std::min(result.lives, missingLives);
    return result;
}

} // namespace game
