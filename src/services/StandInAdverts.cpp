#include "services/StandInAdverts.h"

#include "engine/core/Clock.h"

#include <cmath>

namespace game {

void StandInAdverts::Describe(engine::Describer<StandInAdverts>& type) {
    type.Base<AdvertSdk>()
        .Field<&StandInAdverts::m_behaviour>("m_behaviour")
        .Field<&StandInAdverts::m_loadTime>("m_loadTime")
        .Field<&StandInAdverts::m_card>("m_card");
}

void StandInAdverts::Initialise() {
    StartRoutine(Configure());
}

engine::Routine StandInAdverts::Configure() {
    co_yield PrepareNext();
    Configured.Raise();
}

// Whoever doesn't ask for a certain advert gets one that is always prepared.
engine::Routine StandInAdverts::PrepareNext() {
    co_yield engine::Seconds(m_loadTime);
    m_isReady = true;
}

void StandInAdverts::Load(const std::string& placement, AdvertType type) {
    StartRoutine(LoadLater(placement, type));
}

engine::Routine StandInAdverts::LoadLater(std::string placement, AdvertType type) {
    co_yield engine::Seconds(m_loadTime);
    if (m_behaviour == Behaviour::HasNone)
        co_return NotAvailable.Raise(placement);
    m_loaded.insert(placement);
    Available.Raise(placement, type);
}

bool StandInAdverts::IsReady(const std::string& placement, AdvertType /*type*/) const {
    return m_behaviour != Behaviour::HasNone && (m_isReady || m_loaded.contains(placement));
}

void StandInAdverts::Show(const std::string& placement, AdvertType type) {
    if (!IsReady(placement, type) || m_behaviour == Behaviour::Fails)
        return Shown.Raise(ShowResult::Failed);
    m_isReady = false;
    m_loaded.erase(placement);
    m_card->InstantiateAs<AdvertCard>().Closed.Add(engine::Bind<&StandInAdverts::OnCardClosed>(this));
}

void StandInAdverts::OnCardClosed(ShowResult result) {
    StartRoutine(PrepareNext());
    Shown.Raise(result);
}

void AdvertCard::Describe(engine::Describer<AdvertCard>& type) {
    type.Base<Component>()
        .Field<&AdvertCard::m_timeLeft>("m_timeLeft")
        .Field<&AdvertCard::m_countdown>("m_countdown")
        .Action("Skip", &AdvertCard::Skip);
}

void AdvertCard::EachFrame() {
    m_timeLeft -= engine::Clock::GetUnscaledDeltaTime();
    if (m_timeLeft <= 0)
        return Close(ShowResult::Finished);
    if (m_countdown)
        m_countdown->SetText(std::to_string(int(std::ceil(m_timeLeft))));
}

void AdvertCard::Close(ShowResult result) {
    SetEnabled(false);
    engine::Destroy(&GetObject());
    Closed.Raise(result);
}

} // namespace game
