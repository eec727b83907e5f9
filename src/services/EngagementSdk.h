// The analytics service as the game sees it: it records events and answers questions about the player.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "services/AnalyticEvent.h"

#include <map>

namespace game {

struct EngagementConfiguration {
    std::map<std::string, std::string> values; // of content/data/Engagement.xml
    bool isLive = false;                       // else what is recorded counts as a trial
};

class EngagementSdk : public engine::Component {
public:
    using Answer = engine::Delegate<const engine::Json&>;
    static void Describe(engine::Describer<EngagementSdk>& type);

    virtual void Start(const EngagementConfiguration& configuration, const std::string& userID) = 0;
    virtual void Stop() = 0;
    virtual void NewSession() = 0;
    virtual void Record(const AnalyticEvent& event) = 0;
    // The answer comes in a later frame, null when there is none.
    virtual void RequestEngagement(const std::string& name, const engine::Json& parameters, const Answer& whenAnswered) = 0;
    virtual std::string GetUserCountry() const { return {}; } // "GR"; empty when unknown

    // Empty while it is stopped.
    const std::string& GetUserID() const { return m_userID; }
    bool HasStarted() const { return !m_userID.empty(); }

    engine::Event<const std::string&> NotificationReceived; // from its makers, as JSON

protected:
    std::string m_userID;
};

} // namespace game
