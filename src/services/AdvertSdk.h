// The adverts themselves, as a provider delivers them.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Type.h"

namespace game {

enum class AdvertType : int32_t { Static, Video, Reward };
// Of one advert that was shown.
enum class ShowResult : int32_t { Failed, Skipped, Finished };

class AdvertSdk : public engine::Component {
public:
    static void Describe(engine::Describer<AdvertSdk>& type) { type.Base<Component>(); }

    // Configured is raised when it can be used; never when that fails.
    virtual void Initialise() = 0;
    // Answers with Available or NotAvailable.
    virtual void Load(const std::string& placement, AdvertType type) = 0;
    virtual bool IsReady(const std::string& placement, AdvertType type) const = 0;
    // Answers with Shown.
    virtual void Show(const std::string& placement, AdvertType type) = 0;
    virtual std::string GetVersion() const = 0;
    virtual void OnPause(bool /*paused*/) {}

    engine::Event<> Configured;
    engine::Event<const std::string&, AdvertType> Available;
    engine::Event<const std::string&> NotAvailable;
    engine::Event<ShowResult> Shown;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::AdvertType> {
    static constexpr EnumerationValue values[] = {{"Static", 0}, {"Video", 1}, {"Reward", 2}};
};
template <>
struct engine::EnumerationNames<game::ShowResult> {
    static constexpr EnumerationValue values[] = {{"Failed", 0}, {"Skipped", 1}, {"Finished", 2}};
};
