/*
 * Decides whether the end of a turn offers a button to the next game, and where that button leads.
 * The first enabling requests the server's configuration, which is kept in _config.
 * IsFeatureActive combines it with the feature switches, the tutorials and the number of active
 * games. With version V1 the client picks the next game from its cards, and with V2 the server has
 * chosen it. CurrentActiveGames and NextGameId read _config without a test, so they may run only
 * once it is known to be set.
 */
#include "match/summary/next_game_service.h"

#include "app/games/api/game_card.h"
#include "app/games/api/game_card_service.h"
#include "app/games/api/start_match.h"
#include "education/api/education_service.h"
#include "education/api/ftue_service.h"
#include "education/api/onboarding_service.h"
#include "framework/shell/api/navigation_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/progression.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/turn_actions.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

namespace {

constexpr FeatureName NextGameFeature = FeatureName::EOTT_NEXT_GAME;

// A bot answers at once, so the player isn't led back to a game against one until `botTimeoutSeconds`
// seconds after the player's last move there. In all other games, this returns true.
bool IsMatchTimeOutExpired(const GameCardModelBase& card, int botTimeoutSeconds) {
    auto* versus = dynamic_cast<const PvPGameCard*>(&card);
    auto game = Service<IGameDataService>()->GetGameById(card.Id);
    auto isBot = [&](auto& player) {
        return player->UserId == versus->OpponentId && player->PlayerType == PlayerType::Bot;
    };
    // isBot dereferences versus, so the test for null has to come first. A multiplayer card fails
    // the cast and thus never waits.
    const bool isAgainstBot = versus && game && std::ranges::any_of(game->Players, isBot);
    auto classic = isAgainstBot ? GetParcel<ClassicLexaroDataParcel>(game->Data) : nullptr;
    // No bot, an unknown game or no classic data means that there is nothing to wait for.
    if (!classic) return true;
    // Going backwards, the first completed turn of the player is the latest one. With a timeout of
    // 30 seconds and a turn at 12:00:00, the game is held back up to and including 12:00:30.
    for (auto& action : std::views::reverse(classic->Actions)) {
        const bool isOwnTurn = action.Is<CompleteTurnActionBase>() &&
            action->UserId == Service<ILexaroProfileService>()->Self()->UserId;
        if (isOwnTurn) {
            return Clock::Instance()->ServerTime() > action->TurnDate.AddSeconds(botTimeoutSeconds);
        }
    }
    // The player hasn't completed a turn in this game yet.
    return true;
}

// Whether the player has finished the tutorials about the end-of-turn tray. Those that the player can't
// play yet don't count.
bool HasFinishedTrayTutorials() {
    using enum FtueSequences;
    std::vector<FtueSequences> tutorials{EOTT, EOTT_SECOND};
    if (Service<ILexaroOnboardingService>()->UseNewWordingOnEottTutorial()) {
        // The new wording has one tutorial in place of the two above. The education tutorial is
        // added to either list.
        tutorials = {ONBOARDING_EOTT_FRIENDS_ALTERNATE};
    }
    if (Service<IEducationService>()->IsFtuePending()) tutorials.push_back(EDUCATION_EOTT);
    return std::ranges::none_of(
        tutorials, [](auto lesson) { return Service<IFtueService>()->IsSequenceAvailable(lesson); });
}

Text FindFirstWaitingGame(int botTimeoutSeconds) {
    Ref<GameCardModelBase> first;
    for (auto& card : Service<IGameCardService>()->Get(GameCardContext::GAME)) {
        auto running = card.As<RunningGameCard>();
        // The type tests come before running is used, so a card of another kind is skipped without
        // touching it.
        const bool isWaiting =
            (card.Is<PvPGameCard>() || card.Is<MultiplayerGameCard>()) && running->WaitsForPlayer();
        // The game on the screen can't be its own next game.
        const bool isOpen = card->Id == Service<INavigationService>()->Current()->Id;
        if (!isWaiting || isOpen || !IsMatchTimeOutExpired(*card, botTimeoutSeconds)) continue;
        // Keeps the card that sorts first. If two compare as equal, the later one in the list
        // wins.
        if (!first || card->CompareTo(*first) <= 0) first = card;
    }
    return first ? first->Id : nullptr;
}

// Callers pass 1 as flowOrder when the button appears and 2 for a tap on either button, so the
// events can be put in sequence.
void TrackTray(const char* interaction, const char* object, int flowOrder, Text content) {
    UIAnalyticsModel event;
    Service<IScreenContextService>()->FillInScreens(event);
    event.ScreenId = event.ScreenName = "end_of_turn_tray";
    event.ScreenType = "screen";
    event.ScreenCategory = "end_of_turn";
    event.ScreenSubcategory = "game";
    event.InteractionType = interaction;
    event.InteractionObject = object;
    event.InteractionObjectCategory = "display";
    event.FlowName = "end_of_turn_tray_interaction";
    event.FlowOrder = flowOrder;
    event.ScreenContent = std::move(content);
    AnalyticsModule().Publish(event);
}

}

// ---- The server's configuration ----

void EottNextGameService::EnabledStatusChange(bool enabled) {
    if (!enabled) {
        DomainEvents::Raise(FeatureAvailabilityStatusChangedEvent{FeatureLocks::EOTT_NEXT_GAME, false});
    } else if (!std::exchange(_hasRequestedConfig, true)) {
        RequestConfig(true);
    }
}

void EottNextGameService::OnConfigSettingsUpdated() {
    // A refresh, which replaces the configuration without announcing it. Before the first request
    // there is nothing to refresh.
    if (_hasRequestedConfig) RequestConfig(false);
}

void EottNextGameService::OnTeardown() {
    // Clearing the flag also makes RequestConfig drop an answer that arrives before the feature is
    // enabled again.
    _hasRequestedConfig = false;
    _config = nullptr;
}

void EottNextGameService::RequestConfig(bool announce) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetNextGame(), [self = Weak(this), announce](auto answer) {
            if (!self || !self->_hasRequestedConfig) return;
            // A failed or empty answer is replaced by a default response, which then has to pass
            // the same version check.
            self->_config = answer->IsSuccess && answer->Data ? answer->Data : Make<EottNextGameResponse>();
            auto& config = self->_config;
            if (config->Version != EottNextGameVersion::V1 && config->Version != EottNextGameVersion::V2) {
                Kindrel::Log::Warn("Non defined filter specified");
                // Without a configuration, IsFeatureActive returns false, so an unknown version
                // turns the button off.
                config = nullptr;
            }
            // This has to follow the version check, because IsFeatureActive reads the final
            // _config.
            if (announce) {
                DomainEvents::Raise(FeatureAvailabilityStatusChangedEvent{
                    FeatureLocks::EOTT_NEXT_GAME, self->IsFeatureActive()});
            }
        });
}

int EottNextGameService::CurrentActiveGames() const {
    // V2 takes the server's count. V1 counts the unfinished local games whose mode has a next
    // game.
    if (_config->Version == EottNextGameVersion::V2) return _config->CurrentActiveGameCount;
    return int(std::ranges::count_if(Service<IGameDataService>()->Games(),
        [](auto& game) { return GameModeExtensions::HasNextGame(game->GameMode) && !game->IsGameOver(); }));
}

Text EottNextGameService::NextGameId() const {
    if (_config->Version == EottNextGameVersion::V1) return FindFirstWaitingGame(_config->BotsTimeOut);
    // ShouldCreateNewGame wins even if the server also sent an id. The empty result makes the
    // button start a new match.
    return _config->ShouldCreateNewGame ? nullptr : _config->NextGameId;
}

bool EottNextGameService::IsFeatureActive() const {
    Service<IFeatureCoordinator> features;
    if (!_config || !features->IsEnabled(NextGameFeature) || features->IsLocked(NextGameFeature)) {
        return false;
    }
    if (!HasFinishedTrayTutorials()) return false;
    // With a maximum of 5, the button is offered for 1 to 5 active games, but not for 0 or 6.
    return CurrentActiveGames() > 0 && CurrentActiveGames() <= _config->MaxActiveGamesCount;
}

bool EottNextGameService::IsFeatureActiveByGameMode(GameMode mode) const {
    return GameModeExtensions::HasNextGame(mode) && IsFeatureActive();
}
bool EottNextGameService::KeepsTrayClosed() const {
    // Until a configuration has arrived, the tray isn't kept closed.
    return _config && !_config->IsEndOfTurnTrayVisible;
}

// ---- The button ----

void EottNextGameService::NextGameButtonIsShown() {
    if (!IsFeatureActive()) return;
    // The content is JSON put together by hand. With a visible tray and 3 of at most 5 games, it
    // ends in "active_games_reached":3,"max_active_games":5}.
    TrackTray("load", "screen", 1,
        Concat(R"({"more_games_opened":)", _config->IsEndOfTurnTrayVisible ? "true" : "false",
            R"(,"next_button_displayed":true,"active_games_reached":)", CurrentActiveGames(),
            R"(,"max_active_games":)", _config->MaxActiveGamesCount, "}"));
}

void EottNextGameService::NextGameButtonIsPressed() {
    if (!IsFeatureActive()) return;
    Service<INavigationService> navigation;
    Text id = NextGameId();
    // An id that the local game data doesn't know is treated like an empty one: a new match
    // starts, in MODERN mode.
    auto game = id.Empty() ? nullptr : Service<IGameDataService>()->GetGameById(id);
    GameMode mode = game ? game->GameMode : GameMode::MODERN;
    TrackTray("tap", "next_game_button", 2,
        GameModeExtensions::HasNextGame(mode) ? Concat("pvp_", EnumName(mode), "_PLAY_card") : "");
    if (game) return navigation->Navigate(NavigationViews::GAME_LEXARO, id);
    StartMatchData match{.MatchReason = MatchReason::ONLINE_NOW,
        .StartContext = StartContext::Random,
        .GameMode = mode,
        .GameCreationFunnel = "Eott_NextButton"};
    navigation->Navigate(Make<LexaroMatchStartNavigationModel>("-1", Make<StartMatchData>(match)));
}

void EottNextGameService::MoreGameButtonIsPressed() {
    // Only records the tap. Nothing is opened here.
    if (IsFeatureActive()) TrackTray("tap", "more_games_button", 2, nullptr);
}

void EottNextGameButton::OnCreated() {
    _buttonIsPressed.Set([] { Service<IEottNextGameService>()->NextGameButtonIsPressed(); });
}

void EottNextGameButton::OnEnabled() {
    // Runs each time the button is enabled, so each appearance is tracked while the feature is
    // active.
    Service<IEottNextGameService>()->NextGameButtonIsShown();
}

}
