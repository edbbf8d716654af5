/*
 * Decides whether group games are enabled and visible, and opens the lobby popup in which the
 * player picks opponents. Init creates the controller that holds the chosen opponents and two
 * gates that follow the server's settings; a change of either gate raises an event to which the
 * game card subscribes. The popup view, the game card and the link all go through
 * OpenMultiplayerLobbyPopup, which does nothing while the feature is disabled. The feature entry
 * at the end registers the service and initializes it in the late start stage.
 */
#include "app/games/cards/game_card_kinds.h"
#include "app/lobby/api/global_popup_manager.h"
#include "app/startup/app_config.h"
#include "education/api/ftue_step.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/feature_enabled_helper.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/records/settings.h"
#include "modes/multiplayer/lobby_popup.h"
#include "modes/multiplayer/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {
namespace {

constexpr const char* MULTIPLAYER_MINIMUM_CLIENT_VERSION = "1.40.0";

// The server's settings decide whether the player can skip the multiplayer tutorials by tapping.
void ConfigureTutorialStep(const FtueStepEvent& event) {
    using enum FtueSequences;
    constexpr FtueSequences groupGameTutorials[] = {
        MULTIPLAYER_LOBBY_FTUE_V2, MULTIPLAYER_CAROUSEL_CARD_FTUE_V2, MULTIPLAYER_PLAY_WITH_FRIENDS_FTUE_V2};
    // In seconds. -1 means without a limit.
    constexpr float FTUE_POINTER_SHOW_TIME = 1.5f, FTUE_POINTER_MAX_SHOW_TIME = -1;
    auto& step = event.FtueStep;
    // A step named IGNORE_OVERRIDE keeps the values it came with, and so do the steps of other
    // sequences.
    if (!step || step->StepName == "IGNORE_OVERRIDE" ||
        !std::ranges::count(groupGameTutorials, event.SequenceType)) {
        return;
    }
    const bool skippable = Settings::MultiplayerFtueSkippable();
    if (step->StepType == FtueStepType::BLOCKING) step->ClickToContinue = skippable;
    if (step->StepType == FtueStepType::POINTER && step->AnimationType == FtueAnimType::INTRO) {
        step->Delay = skippable ? FTUE_POINTER_MAX_SHOW_TIME : FTUE_POINTER_SHOW_TIME;
    }
}

struct GroupGamesOfPlayer {
    std::unique_ptr<FeatureEnabledHelper> _enabledGate, _visibleGate;
    Ref<MultiplayerCustomMatchController> _customMatch;
};

class MultiplayerService final : public BaseService,
                                 OfPlayer<GroupGamesOfPlayer>,
                                 public IMultiplayerService {
public:
    // The gates are null until Init creates them, so the mode counts as disabled before that. Init
    // creates the controller first, so an open gate also means that _customMatch exists.
    bool IsMultiplayerEnabled() const override { return _enabledGate && _enabledGate->FeatureEnabled(); }
    // A visible setting of true has no effect while the feature itself is disabled.
    bool IsMultiplayerVisible() const override {
        return IsMultiplayerEnabled() && _visibleGate && _visibleGate->FeatureEnabled();
    }
    bool IsFriendsPageBigButtonVisible() const override {
        return IsMultiplayerVisible() && Settings::MultiplayerFriendsPageBigButtonVisibleSegmented();
    }

    void OpenMultiplayerLobbyPopup(const ScreenNameAndCategory& from, Players preselected) override {
        // A link can lead here although the feature is disabled.
        if (!IsMultiplayerEnabled()) return;
        _customMatch->SetSelectedPlayers(preselected);
        // The card and the link name no players. Two opponents are then chosen, so that the table
        // opens ready for a game of three.
        if (!_customMatch->Model->HasSelectedOpponent()) {
            _customMatch->PreselectPlayers(MULTIPLAYER_LOBBY_PRESELECTED_OPPONENTS);
        }
        Service<IPopupsService>()->OpenPopup(Make<MultiplayerCustomMatchPopupConfig>(_customMatch, from));
    }
    void PreselectPlayers(int amount, Answer<Players> proposed) override {
        _customMatch->PreselectPlayers(amount, std::move(proposed));
    }

private:
    static constexpr int MULTIPLAYER_LOBBY_PRESELECTED_OPPONENTS = 2;

    void Init() override {
        auto minimum =
            AppConfig::IsFeatureSupported("multiplayer", MULTIPLAYER_MINIMUM_CLIENT_VERSION).Minimum;
        _customMatch = Make<MultiplayerCustomMatchController>(minimum);
        // While the first gate is refreshed, _visibleGate is still null and the mode counts as
        // hidden. Listeners can see the final state once the second gate is there.
        CreateGate(_enabledGate, Settings::MultiplayerFeatureEnabledSegmented);
        CreateGate(_visibleGate, Settings::MultiplayerFeatureVisibleSegmented);
        _connections += DomainEvents::RegisterDomainEventHandler<FtueStepEvent>(ConfigureTutorialStep);
        for (int players : {3, 4}) {
            // The commands count the player, but OpenVersusStrangers gets the number of opponents:
            // 3 players become 2, and 4 become 3.
            _connections += GameConsole::AddCallback(
                Concat("multiplayer-open-start-screen-", players, "-players"),
                [players] { OpenVersusStrangers(size_t(players) - 1); },
                Concat("Open ", players, " players start screen"));
        }
        LogInfo().Message("Multiplayer Service initialized");
    }
    // The handler keeps a reference to the setting, so pass one that lives as long as the
    // connection. It is connected before RefreshAndNotify, so that it also hears the first state.
    void CreateGate(std::unique_ptr<FeatureEnabledHelper>& gate, const Setting<bool>& setting) {
        gate = std::make_unique<FeatureEnabledHelper>(FeatureGate{
            .IsOn = setting, .Name = "multiplayer", .MinClientVersion = MULTIPLAYER_MINIMUM_CLIENT_VERSION});
        _connections += gate->EnabledStateChanged.Connect([this, &setting](bool isOpen) {
            LogInfo().Message(Concat(setting.Key, " state changed: ", isOpen ? "True" : "False"));
            MultiplayerFeatureStateChangeEvent::Raise();
        });
        gate->RefreshAndNotify();
    }
};

}

static void RegisterMultiplayerServices() {
    CommonServiceFactory::Register<IMultiplayerService, MultiplayerService>();
    Service<GlobalPopupManager>()->Add(NavigationViews::POPUP_MULTIPLAYER, [](auto&, Answer<bool> opened) {
        Service<IMultiplayerService> multiplayer;
        multiplayer->OpenMultiplayerLobbyPopup(MultiplayerAnalytics::CurrentScreen());
        // The popup opens under this same condition, so the answer tells whether the request had
        // an effect.
        opened(multiplayer->IsMultiplayerEnabled());
    });

    Service<GameCardKinds> kinds;
    kinds->AddSingleCardKind({.kind = GameCardTemplates::MULTIPLAYER_FEATURE,
        .section = HomeLobbyCards::MULTIPLAYER_FEATURE,
        .isAvailable = [] { return Service<IMultiplayerService>()->IsMultiplayerVisible(); },
        .subscribe = SubscribeTo<MultiplayerFeatureStateChangeEvent>});
    kinds->AddHandler(GameCardTemplates::MULTIPLAYER_FEATURE, [](auto&) {
        // The screen is read once, before the popup opens, so that both reports and the popup name
        // the same origin.
        const auto from = MultiplayerAnalytics::CurrentScreen();
        MultiplayerAnalytics::TrackGameListCard(from);
        MultiplayerAnalytics::TrackLobbyOpened(from);
        Service<IMultiplayerService>()->OpenMultiplayerLobbyPopup(from);
    });
}

const Feature MultiplayerFeature{
    .parts = RegisterMultiplayer,
    .services = RegisterMultiplayerServices,
    .start = {{StartStage::LATE, Initialize<IMultiplayerService>}},
    .links = {{.route = TopLevelRoute::MULTIPLAYER_MATCHMAKING_POPUP,
        .find =
            [](auto&, auto&) {
                // Following a link closes all popups, so this popup opens afterwards.
                MainThread::Post([] {
                    Service<IMultiplayerService>()->OpenMultiplayerLobbyPopup(
                        MultiplayerAnalytics::CurrentScreen());
                });
                // The link itself leads to no view, because the posted task opens the popup.
                return Make<NavigationModel>(NavigationViews::NONE, "");
            }}},
};

}
