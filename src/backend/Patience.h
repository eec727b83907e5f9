// How long a player waits for the backend before he has his screen back, whatever number of calls hides behind one spinner.
#pragma once
#include "engine/core/Clock.h"

namespace game {

class Patience {
public:
    bool IsOver() const { return engine::Clock::GetRealTime() > m_end; }

private:
    double m_end = engine::Clock::GetRealTime() + 15; // seconds
};

} // namespace game
