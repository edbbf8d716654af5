// For the lobby's tests: the whole client, with settings that the test chooses and with a match screen that
// the test controls.
#pragma once
#include <gtest/gtest.h>

#include "app/lobby/api/game_scene.h"
#include "app/startup/config_settings_service.h"
#include "app/startup/testing.h"
#include "base/json.h"
#include "engine/scene.h"
#include "framework/assets/asset_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/turn_service.h"
#include "match/hud/api/hint_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

// Takes the place of the match screen. It shows nothing.
struct ScriptedBoard : Component, IGameScene {
    SceneStates state = SceneStates::NONE;
    // Set while a match opens. Then the test decides whether it can, by calling this with true or false.
    Answer<bool> reportOpened;
    Text gameId;  // of the last match that began to open
    bool opensQuickly = false;

    SceneStates State() const override { return state; }
    void OnNavigationUpdated(const Ref<NavigationModel>&) override {}
    void OnBackButton(const Ref<NavigationModel>&) override {}
    void ChangeState(SceneStates next) override {
        state = next;
        SceneStateChangedEvent::Raise(NavigationRoute::GAME, next);
    }
    void Enter(Ref<GameDetailDto> game, Answer<bool> callback, bool isQuick, bool) override {
        gameId = game->GameId;
        opensQuickly = isQuick;
        reportOpened = std::move(callback);
        ChangeState(SceneStates::ENTER);
    }
};

struct LobbyTest : testing::Test, RunningGame {
    static constexpr int PracticeBot = 8334173;

    std::map<Text, Text> clientSettings;  // the client finds these in place of the server's settings
    Weak<ScriptedBoard> board;
    Service<INavigationService> navigation;
    Service<IGameDataService> games;

    LobbyTest() { allowsClientErrors = true; }
    // Quits before the members are destroyed, because the client's services use them.
    ~LobbyTest() override { Quit(); }
    void Start() {
        _serviceReplacer = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
            if (e.State != StartupState::REGISTER_SERVICES_EXIT) return;
            auto own = Make<OverriddenSettings>(*this);
            CommonServiceFactory::Register<ConfigSettingsService>(own);
            CommonServiceFactory::Register<IConfigSettingsService>(own);
            CommonServiceFactory::Register<ISettings>(own);
            CommonServiceFactory::Register<IAssetService>(Make<AssetsWithScriptedBoard>(*this));
        });
        RunningGame::Start();
    }
    void StartAtHome() {
        Start();
        WaitUntil([] { return !IsShown("Loading"); });
        Wait(0.2);
    }

    // Creates a game with these players, and opens nothing. The server chooses a stranger for the id -1.
    Ref<GameDetailDto> CreateUnseenGame(
        const std::vector<int>& opponents, GameLocale locale = GameLocale::English_US) {
        auto request = Make<LexaroGameCreateRequest>();
        request->GameType = GameType::LEXARO;
        request->GameMode = ::Lexaro::GameMode::MODERN;
        request->Locale = locale;
        LexaroGameCreateRequest::OpponentList list;
        for (int userId : opponents) {
            list.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = userId;
        }
        request->SetOpponents(list);
        auto game = std::make_shared<Ref<GameDetailDto>>();
        games->CreateGame(request, [game](Ref<ResponseOf<GameDetailDto>> answer) { *game = answer->Data; });
        WaitUntil([&] { return *game != nullptr; });
        return *game;
    }
    // Creates a game whose versus screen the player has already seen. So it opens on the board.
    Ref<GameDetailDto> NewGame(int opponent = PracticeBot) {
        const auto game = CreateUnseenGame({opponent});
        CommonServiceFactory::GetService<ILexaroTurnService>()->SaveTurn(game->GameId, "0");
        return game;
    }
    // Returns when a match is about to open. It waits there until the test calls board->reportOpened.
    void AwaitMatchOpening(Where where = Where::current()) {
        WaitUntil([&] { return board && board->reportOpened; }, DefaultLimit, where);
    }
    std::string CurrentPlace() const { return navigation->Current()->ToString(); }
    // Shows a tip of the server's rules, which stays until the player does something.
    void ShowTip() {
        PushDynamicContentDomainEvent pushed;
        pushed.DynamicDTO = FromJson<LocalTriggerDTO>(R"({
            "ContentType": "DATA", "MaxImpressions": 1, "FeatureId": 9001,
            "GameTriggers": ["HINT_START_GAME"], "ServerComponents": [{"Type": "HINT_CONFIG"}]})");
        pushed.DynamicDTO->ServerComponents[0]->Data = R"({"HintType": 2, "Text": "Look", "Timeout": -1})";
        DomainEvents::Raise(pushed);
        WaitUntil([] {
            DomainEvents::Raise(HintCheckEvent{"HINT_START_GAME"});
            return Service<ITriggerService>()->HintRunning();
        });
    }

private:
    struct OverriddenSettings : ConfigSettingsService {
        LobbyTest& test;
        explicit OverriddenSettings(LobbyTest& test) : test(test) {}
        Text FindSetting(const Text& key) const override {
            return test.clientSettings.contains(key) ? test.clientSettings[key]
                                                     : ConfigSettingsService::FindSetting(key);
        }
    };
    struct AssetsWithScriptedBoard : AssetService {
        LobbyTest& test;
        explicit AssetsWithScriptedBoard(LobbyTest& test) : test(test) {}
        void LoadSceneAdditiveAsync(const AssetConfig& config, Answer<Scene*> done) override {
            if (config.assetName != "Lexaro") {
                return AssetService::LoadSceneAdditiveAsync(config, std::move(done));
            }
            Scene& scene = Scene::Add("Lexaro");
            test.board = &Node::New("Board", scene).Add<ScriptedBoard>();
            done(&scene);
        }
    };
    Connection _serviceReplacer;
};

}
