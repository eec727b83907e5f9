// The one way to tell analytics what happens in the game, and where its answers arrive.
#pragma once
#include "framework/Singleton.h"
#include "player/InventoryServices.h"
#include "services/AnalyticEvent.h"

#include <optional>

namespace game {

// By itself it is inert: what is told to it is lost.
class AnalyticsManager : public SceneSingleton<AnalyticsManager> {
public:
    static void Describe(engine::Describer<AnalyticsManager>& type);

    // From anywhere, at any time.
    static void SendEvent(const AnalyticEvent& event) {
        if (AnalyticsManager* const manager = Instance())
            manager->Record(event);
    }
    // What the player got and gave.
    static void SendTransaction(const EconomyEvent& event) {
        if (AnalyticsManager* const manager = Instance())
            manager->RecordEconomy(event);
    }

    // The backend knows the player by this id now. True when the service was started or started anew for it.
    virtual bool Begin(const std::string& /*userID*/) { return m_started; }
    virtual void NewSession() {}
    // For the backend, when it made a new player.
    virtual void SendNewPlayerEvent() {}
    virtual void QuitSDK() {}

    // The group of players that this one belongs to: none without an answer.
    engine::Event<std::optional<std::string>> SegmentAppVerTagObtained;
    // Whose adverts this player sees.
    engine::Event<std::optional<std::string>> AdProviderTagObtained;
    // True until the first of these answers came or can't come: the start of the game waits a moment for it.
    bool IsCheckingSegmentForAppVerTag() const { return m_isCheckingSegment; }

protected:
    virtual void Record(const AnalyticEvent& /*event*/) {}
    virtual void RecordEconomy(const EconomyEvent& /*event*/) {}

    bool m_started = false;
    bool m_isCheckingSegment = false;
};

} // namespace game
