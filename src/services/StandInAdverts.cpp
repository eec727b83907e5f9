#include "services/StandInAdverts.h"

namespace game {

void StandInAdverts::Describe(engine::Describer<StandInAdverts>& type) {
    type.Base<AdvertHandler>().Field<&StandInAdverts::m_length>("m_length");
}

void StandInAdverts::ShowAdvert(const std::string&, AdvertType) {
    if (!std::exchange(m_isShowing, true))
        CallLater(m_length, engine::Bind<&StandInAdverts::Finish>(this));
}

void StandInAdverts::Finish() {
    m_isShowing = false;
    m_onFinishShowingAd(ShowResult::Finished);
}

} // namespace game
