// The whole game with its backend, for input scripts that play long and anywhere. It runs on one thread: see OneThread.h.
#pragma once
#include "backend/TestBackend.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/LuckyPlayer.h"
#include "boot/OneThread.h"
#include "boot/PatientPlayer.h"
#include "engine/core/Application.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/SceneLoading.h"
#include "services/TermsAndConditions.h"
#include "tutorials/FtueManager.h"

namespace test {

class PlayedGame : public Backend {
protected:
    PlayedGame() {
        using engine::InputScript;
        s_game = this;
        failOnErrors = false;
        game::RegisterGameTypes();
        game::ConnectGameServices();
        InputScript::AddStep("come", &PatientPlayer::ComeToPlay);
        InputScript::AddStep("play", &PatientPlayer::TapPlay);
        InputScript::AddStep("move", &game::LevelPlayer::Move);
        InputScript::AddStep("win", &LuckyPlayer::Win);
        InputScript::AddStep("away", &LookAway);
        InputScript::AddStep("unplug", [] { return Connect(false); });
        InputScript::AddStep("plug", [] { return Connect(true); });
    }
    ~PlayedGame() override { engine::SetNetworkReachable({}); }

    // From its first frame on, with the developers' menu. Who needs no lessons has agreed to the terms, too.
    void Begin(bool hasLessons) {
        engine::BuildFacts::LetDevelopersIn();
        game::FtueManager::Enabled = hasLessons;
        engine::Preferences::SetInt(game::TermsAndConditions::TERMS_AND_CONDITIONS_KEY, !hasLessons);
        manager = game::BrixoOstrelManager::Instance();
        engine::LoadScene("Boot");
    }
    void Frame(double seconds) {
        RunFrames(1, seconds);
        m_oneThread.FinishWork();
    }

private:
    // Somebody calls, and the game comes back 20 seconds later.
    static engine::Routine LookAway() {
        engine::Application::NotifyFocus(false);
        engine::Application::NotifyPause(true);
        co_yield engine::NextFrame();
        s_game->time.MoveOn(20);
        co_yield engine::NextFrame();
        engine::Application::NotifyPause(false);
        engine::Application::NotifyFocus(true);
        co_yield engine::NextFrame();
    }
    static engine::Routine Connect(bool isThere) {
        engine::SetNetworkReachable(isThere);
        s_game->line.isBroken = !isThere;
        co_return;
    }

    static inline PlayedGame* s_game = nullptr;
    const OneThread m_oneThread;
};

} // namespace test
