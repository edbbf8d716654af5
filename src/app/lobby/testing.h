// For the lobby's tests: the whole client, with settings that the test chooses and with a match screen that
// the test controls.
#pragma once
#include <gtest/gtest.h>

#include "app/lobby/api/game_scene.h"
#include "app/startup/config_settings_service.h"
#include "app/startup/testing.h"
#include "engine/scene.h"
#include "framework/assets/asset_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/startup_service.h"
#include "match/core/api/turn_service.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

// Takes the place of the match screen. It shows nothing.
struct ScriptedBoard : Component, IGameScene {
    SceneStates state = SceneStates::NONE;
    // Set while a match opens. The test calls it, with false if the match can't open.
    Answer<bool> intro;
    Text gameId;
    bool quick = false;

    SceneStates State() const override { return state; }
    void OnNavigationUpdated(const Ref<NavigationModel>&) override {}
    void OnBackButton(const Ref<NavigationModel>&) override {}
    void ChangeState(SceneStates next) override {
        state = next;
        SceneStateChangedEvent::Raise(NavigationRoute::GAME, next);
    }
    void Enter(Ref<GameDetailDto> game, Answer<bool> callback, bool isQuick, bool) override {
        gameId = game->GameId;
        quick = isQuick;
        intro = std::move(callback);
        ChangeState(SceneStates::ENTER);
    }
};

struct LobbyTest : testing::Test, RunningGame {
    static constexpr int PracticeBot = 8334173;

    std::map<Text, Text> settings;  // in place of the server's settings with these names
    Weak<ScriptedBoard> board;
    Service<INavigationService> navigation;
    Service<IGameDataService> games;

    LobbyTest() { troubled = true; }
    // Quits before the members are destroyed, because the client's services use them.
    ~LobbyTest() override { Quit(); }
    void Start() {
        _substitute = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
            if (e.State != StartupState::REGISTER_SERVICES_EXIT) return;
            auto own = Make<OwnSettings>(*this);
            CommonServiceFactory::Register<ConfigSettingsService>(own);
            CommonServiceFactory::Register<IConfigSettingsService>(own);
            CommonServiceFactory::Register<ISettings>(own);
            CommonServiceFactory::Register<IAssetService>(Make<Assets>(*this));
        });
        RunningGame::Start();
    }
    void StartAtHome() {
        Start();
        Until([] { return !Sees("Loading"); });
        Wait(0.2);
    }

    // Creates a game. Unless it is `fresh`, the player has already seen its versus screen.
    Ref<GameDetailDto> NewGame(int opponent = PracticeBot, bool fresh = false) {
        auto request = Make<LexaroGameCreateRequest>();
        request->GameType = GameType::LEXARO;
        request->GameMode = ::Lexaro::GameMode::MODERN;
        request->Locale = GameLocale::English_US;
        request->SetOpponentUserId(opponent);
        auto made = std::make_shared<Ref<GameDetailDto>>();
        games->CreateGame(request, [made](Ref<ResponseOf<GameDetailDto>> answer) { *made = answer->Data; });
        Until([&] { return *made != nullptr; });
        if (!fresh) CommonServiceFactory::GetService<ILexaroTurnService>()->SaveTurn((*made)->GameId, "0");
        return *made;
    }
    std::string Place() const { return navigation->Current()->ToString(); }

private:
    struct OwnSettings : ConfigSettingsService {
        LobbyTest& test;
        explicit OwnSettings(LobbyTest& test) : test(test) {}
        Text FindSetting(const Text& key) const override {
            return test.settings.contains(key) ? test.settings[key] : ConfigSettingsService::FindSetting(key);
        }
    };
    struct Assets : AssetService {
        LobbyTest& test;
        explicit Assets(LobbyTest& test) : test(test) {}
        void LoadSceneAdditiveAsync(const AssetConfig& config, Answer<Scene*> done) override {
            if (config.assetName != "Lexaro") {
                return AssetService::LoadSceneAdditiveAsync(config, std::move(done));
            }
            Scene& scene = Scene::Add("Lexaro");
            test.board = &Node::New("Board", scene).Add<ScriptedBoard>();
            done(&scene);
        }
    };
    Connection _substitute;
};

}
