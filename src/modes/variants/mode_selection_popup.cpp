// The popup in which the player chooses what to play. It is for lobbies without a page for new games.
#include "app/games/api/start_match.h"
#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "app/lobby/api/join_game_service.h"
#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/triggers.h"
#include "modes/api/adventures_service.h"
#include "modes/api/express_service.h"
#include "modes/api/game_type_entry_service.h"
#include "modes/api/gauntlet_service.h"
#include "modes/variants/express_service.h"
#include "modes/variants/register.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_health_service.h"
#include "social/api/contacts.h"

namespace Lexaro {
namespace {

// Fills its fields when the popup is configured. The values that depend on the player's
// preferences are set again at each profile event, while the state of the other modes is read once
// and stays as it was at opening. The data for a match against a random opponent or the bot is
// built in advance, so it must be rebuilt whenever the default mode may have changed.
class StartGameModeSelectionPopupContent final : public PopupContent {
    // For the buttons of locked modes. The trigger lets designers explain how to unlock the mode.
    static Action<> ExplainLock(const Text& trigger) {
        // The trigger is captured by value, because the action is kept in a field and runs long
        // after this call has returned.
        return [trigger] { Service<ITriggerService>()->CheckTrigger(trigger); };
    }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isDefaultModern, _isExpressEnabled, _expressGameTurns, _gameLocale,
            _isSocialConnected, _randomOpponent, _randomStartMatchData, _botOpponent, _botStartMatchData,
            _isDuelsLocked, _isArenaLocked, _isGauntletEnabled, _isAdventuresLocked, _isAdventuresEnabled,
            _isAdventuresNew, _adventuresUnlockLevel, _duelsLockedClick, _arenasLockedClick,
            _gauntletLockedClick, _adventuresLockedClick, _onAdventuresNavigated, _onSelectMode);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // The language and the default mode can change with the profile, and both sets of start
        // data carry the mode.
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>(
            [this](auto&) { ShowPreferences(); });
        _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto&) {
            // Goes through Cancel, so that losing the connection also clears the saved back
            // navigation.
            if (!NetworkHealthHelper::IsInternetReachable()) Cancel();
        });
        ShowPreferences();
        ShowOtherModes();
        // One connected service of the two is enough.
        _isSocialConnected.Set(
            Service<IAddressBookService>()->IsConnected() || Service<IFacebookService>()->IsConnected());
        _randomOpponent.Set(Make<LexaroPlayerModel>(-1, ""));  // −1 stands for any opponent
        // The bot's id comes through a callback. Until it runs, _botOpponent has no player,
        // although _botStartMatchData is already set.
        Service<IJoinGameService>()->GetPracticeBotGameId(
            [this](int botId, auto&, auto&) { _botOpponent.Set(Make<LexaroPlayerModel>(botId, "")); });
    }
    void OnIntroComplete() override {
        _navigation->SaveBackNavigationView(NavigationViews::POPUP_START_GAME_MODE_SELECTION);
    }
    void Cancel() override {
        // Undoes what OnIntroComplete saved, so that a cancelled popup doesn't remain the view to
        // go back to.
        _navigation->ClearBackNavigationView();
        PopupContent::Cancel();
    }

    void ShowPreferences() {
        Service<ILexaroExpressService> express;
        // Asked of the express service and not of the profile, because it gives modern in place of
        // an express default while express is off.
        const GameMode mode = express->DefaultGameMode();
        _gameLocale.Set(Service<ILexaroProfileService>()->PrimaryLanguage());
        // Must be set before the next two values, which read it.
        _isExpressEnabled.Set(express->FeatureEnabled());
        // With express off this is true whatever the mode. With express on, the player's default
        // mode decides.
        _isDefaultModern.Set(!_isExpressEnabled || GameModeExtensions::IsModern(mode));
        // These are the turns of one player: an event with 17 turns shows 8. While express is off
        // the value is 0.
        _expressGameTurns.Set(_isExpressEnabled ? express->CurrentTurns() : 0);
        // A new object is made each time, so start data handed out earlier keeps the mode it was
        // made with.
        _randomStartMatchData.Set(Make<StartMatchData>(StartMatchData{
            .MatchReason = MatchReason::ONLINE_NOW, .StartContext = StartContext::Random, .GameMode = mode}));
        _botStartMatchData.Set(Make<StartMatchData>(
            StartMatchData{.StartContext = StartContext::BotChallengeRequested, .GameMode = mode}));
    }
    // The rules differ by mode. Duels and arenas depend on a feature lock, and the gauntlet on an
    // active event. Adventures has separate values for locked, enabled and new, so the view can
    // tell a mode that is locked from one that is switched off.
    void ShowOtherModes() {
        Service<ILevelUpService> levels;
        Service<IFeatureCoordinator> features;
        _isDuelsLocked.Set(levels->CheckFeatureLocked(FeatureLocks::DUELS));
        _isArenaLocked.Set(levels->CheckFeatureLocked(FeatureLocks::ARENAS));
        _isGauntletEnabled.Set(Service<IGauntletService>()->HasActiveEvent());
        _isAdventuresLocked.Set(features->IsLocked(FeatureName::ADVENTURES));
        _isAdventuresEnabled.Set(features->IsConfigEnabled(FeatureName::ADVENTURES));
        _isAdventuresNew.Set(Service<IAdventuresService>()->GetIsStartGameNew());
        _adventuresUnlockLevel.Set(levels->GetLevelToUnlock(FeatureLocks::ADVENTURES));
    }

    Observable<bool> _isDefaultModern, _isExpressEnabled, _isSocialConnected;
    Observable<int> _expressGameTurns, _adventuresUnlockLevel;
    Observable<GameLocale> _gameLocale;
    Observable<Ref<LexaroPlayerModel>> _randomOpponent, _botOpponent;
    Observable<Ref<StartMatchData>> _randomStartMatchData, _botStartMatchData;
    Observable<bool> _isDuelsLocked, _isArenaLocked, _isGauntletEnabled, _isAdventuresLocked,
        _isAdventuresEnabled, _isAdventuresNew;
    // Each locked button checks a trigger of its own, so the explanations can differ between the
    // modes.
    Observable<Action<>> _duelsLockedClick{ExplainLock(Triggers::ClickLockedDuels)};
    Observable<Action<>> _arenasLockedClick{ExplainLock(Triggers::ClickLockedArenas)};
    Observable<Action<>> _gauntletLockedClick{ExplainLock(Triggers::ClickLockedGauntlet)};
    Observable<Action<>> _adventuresLockedClick{ExplainLock(Triggers::ClickLockedAdventures)};
    Observable<Action<>> _onSelectMode{HomeLobbyAnalyticsCommands::OnModeButton};
    // Reports to the adventures service that the player has seen the mode here. _isAdventuresNew
    // isn't read again, so it keeps its value while this popup is open.
    Observable<Action<>> _onAdventuresNavigated{[] { Service<IAdventuresService>()->SeenStartGame(); }};
    Service<INavigationService> _navigation;
    Connections _connections;
};

}

static void RegisterVariants() {
    REGISTER_PARTS(StartGameModeSelectionPopupContent);
    RegisterGameTypeViews();
}

static void RegisterVariantServices() {
    CommonServiceFactory::Register<ILexaroExpressService, LexaroExpressService>();
    RegisterGameTypeEntryService();
}

// Ties the screens and services of the variants into the app. Both services are registered under
// their interfaces, and the start entries initialise them through the same interfaces. That step
// matters, because their Init subscribes to updates and does the first load: without it express
// would stay off and there would be no entry configs.
const Feature VariantsFeature{
    .parts = RegisterVariants,
    .services = RegisterVariantServices,
    .start = {{StartStage::LATE, Initialize<ILexaroExpressService>},
        {StartStage::LATE, Initialize<IGameTypeEntryConfigService>}},
};

}
