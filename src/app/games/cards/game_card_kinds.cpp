/*
 * Ties kinds of cards to the providers that put them on a list and to the handlers that run when
 * they are tapped. The constructor fills both tables, and a kind may be in just one of them.
 * MakeProviders then creates a new set of providers for a given list, and HandleTap finds the
 * handler by the card's Template. Kinds with a single card share one provider class, driven by a
 * SingleCardKind description.
 */
#include "app/games/cards/game_card_kinds.h"

#include "app/games/api/start_match.h"
#include "app/games/cards/running_game_cards.h"
#include "app/games/start/difficulty_popup.h"
#include "app/games/start/user_search_popup.h"
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/join_game_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/triggers.h"
#include "modes/api/express_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/care/api/customer_care.h"
#include "social/api/contacts.h"

namespace Lexaro {

namespace {

using Card = const Ref<GameCardModelBase>&;

// Called inside the tap handlers rather than at registration, so a tap uses the mode that is
// current at that moment.
GameMode DefaultGameMode() {
    return Service<ILexaroExpressService>()->DefaultGameMode();
}

// Keeps at most one card of its kind on the list and builds it anew at each Init from the
// description.
class SingleCardProvider final : public BaseGameCardData {
public:
    SingleCardProvider(GameCardDataService& list, SingleCardKind card) : BaseGameCardData(list), _card(card) {
        // A reported change rebuilds this card and publishes the list. A kind without `subscribe`
        // is brought up to date only when the whole list refreshes.
        if (card.subscribe) _connections += card.subscribe([this] { Reload(); });
    }

    void Init() override {
        // The old card goes before the checks, so a card that is no longer wanted or available
        // disappears, and a repeated Init adds no duplicate.
        std::erase_if(_list.Cache, [this](Card card) { return card->Template == _card.kind; });
        if (!_list.Config().Shows(_card.kind)) return;
        if (_card.needsNetwork && !_list.IsOnline()) return;
        if (_card.isAvailable && !_card.isAvailable()) return;
        auto& card = *_list.Cache.emplace_back(_card.makeCard ? _card.makeCard() : Make<StaticGameCard>());
        card.Id = EnumName(_card.kind);
        card.Template = _card.kind;
        // Id and Template are overwritten for all cards, but a section that `makeCard` has chosen
        // is kept. Only the zero value counts as not chosen.
        if (card.HomeLobbyTemplate == HomeLobbyCards{}) card.HomeLobbyTemplate = _card.section;
    }

private:
    const SingleCardKind _card;
};

// The flag is a snapshot from the time the card is built. This kind has no `subscribe`, so a later
// change shows at the next refresh.
Ref<GameCardModelBase> MakeNewGameCard() {
    auto card = Make<StartNewGameCard>();
    card->AnyPvpActiveTurns = Service<IGameDataService>()->HasAnyActivePvPGame();
    return card;
}

// ---- Taps ----

void OpenVersusScreen(int opponentId, StartMatchData data) {
    Service<INavigationService>()->Navigate(
        Make<LexaroMatchStartNavigationModel>(Concat(opponentId), Make<StartMatchData>(std::move(data))));
}

// The practice opponent of this strength, or `fallbackId` if there is none.
int PracticeOpponentFor(const Text& difficulty, int fallbackId) {
    // A text that names no difficulty gives an empty result, which matches no bot, so the fallback
    // is used. The two enums are different types and are compared by number.
    const auto strength = ParseEnum<BotDifficultyKey>(difficulty);
    for (auto& bot : Service<IBotService>()->GetManyBotsByIdentity(BotIdentity::PRACTICE)) {
        if (strength && int(bot->Difficulty) == int(*strength)) return bot->UserId;
    }
    return fallbackId;
}

// With the home lobby enabled, a card without a difficulty first asks the player for one.
// Otherwise a practice game that already exists is reopened, and only without one does the versus
// screen start a new game.
void OpenPracticeGame(Card card) {
    if (Service<IHomeLobbyService>()->IsEnabled() && card->DifficultyKey.Empty()) {
        return Service<IPopupsService>()->OpenPopup(Make<SelectAIDifficultyPopupContent::Config>());
    }
    // The callback keeps its own copy of the difficulty, so it does not depend on the card still
    // being there when the answer comes.
    Service<IJoinGameService>()->GetPracticeBotGameId(
        [difficulty = card->DifficultyKey](int botId, const Text& gameId, auto&) {
            if (!gameId.Empty()) {
                return Service<INavigationService>()->Navigate(NavigationViews::GAME_LEXARO, gameId);
            }
            if (botId == -1) return Log::Error("Unable to find a practice bot to match against");
            OpenVersusScreen(PracticeOpponentFor(difficulty, botId),
                {.StartContext = StartContext::BotChallengeRequested,
                    .GameMode = DefaultGameMode(),
                    .DifficultyKey = difficulty});
        });
}

// The tutorial gives a new player two games against the same opponent, the first challenger. This tells it
// that the player has left one of them for the other by tapping its card.
void ReportGameSwitchToTutorial(const Text& tappedGameId) {
    if (Service<INavigationService>()->Current()->View != NavigationViews::GAME_LEXARO) return;
    auto openGame = Service<ILexaroTurnService>()->GameDetailDto();
    auto tappedGame = Service<IGameDataService>()->GetGameById(tappedGameId);
    auto challenger = Service<IBotService>()->GetSingleBotByIdentity(BotIdentity::FIRST_CHALLENGER, true);
    if (!openGame || !tappedGame || !challenger) return;

    // The contexts are compared first, so the player list is read only for a rematch started by a
    // bot. Its first player must be the challenger.
    auto areFirstAndRematch = [&](const GameDetailDto& first, const GameDetailDto& rematch) {
        return first.StartContext == StartContext::FTUEForcedBotPlayGame &&
            rematch.StartContext == StartContext::BotInitiatedRematch &&
            rematch.Players.at(0)->UserId == challenger->UserId;
    };
    // The step is named after the game the player goes to. Leaving the second game for the third
    // completes "GAME_THIRD_SELECTED" in the sequence GAME_SECOND.
    auto completeStep = [](FtueSequences running, FtueSequences selected) {
        constexpr int ftueId = 102;
        Service<ITriggerService>()->FtueTryCompleteStep(
            running, "_POST_TURN_RESOLUTION", EnumName(selected) + "_SELECTED", ftueId);
    };
    // Both directions are tried, since the player may go from the first game to the rematch or
    // back. Any other pair of games reports nothing.
    if (areFirstAndRematch(*openGame, *tappedGame)) {
        completeStep(FtueSequences::GAME_SECOND, FtueSequences::GAME_THIRD);
    } else if (areFirstAndRematch(*tappedGame, *openGame)) {
        completeStep(FtueSequences::GAME_THIRD, FtueSequences::GAME_SECOND);
    }
}

void OpenGame(Card card) {
    // Must come before the navigation, because it compares the tapped game with the one still open
    // on the current screen.
    if (card.Is<PvPGameCard>()) ReportGameSwitchToTutorial(card->Id);
    Service<INavigationService>()->Navigate(NavigationViews::GAME_LEXARO, card->Id);
}

GameCardKinds::Handler GoTo(NavigationViews view) {
    return [view](Card) { Service<INavigationService>()->Navigate(view); };
}

}

// ---- The kinds of cards ----

GameCardKinds::GameCardKinds() {
    AddGames();
    AddWaysToStart();
    AddWaysToConnect();
}

void GameCardKinds::AddGames() {
    using enum GameCardTemplates;
    AddProvider(PVP, [](auto& list) { return std::make_unique<LivePvpGameCardData>(list); });
    AddProvider(MULTIPLAYER, [](auto& list) { return std::make_unique<MultiplayerGameCardData>(list); });
    // BLITZ shares the handler of the other games but gets no provider here.
    for (auto kind : {PVP, BLITZ, MULTIPLAYER}) AddHandler(kind, OpenGame);
}

void GameCardKinds::AddWaysToStart() {
    using enum GameCardTemplates;
    using Constants::UserConstants::SEARCHING_USER_ID;

    // Without `makeCard` the provider creates a plain StaticGameCard. The card needs no network,
    // so it also stays on the list offline.
    AddSingleCardKind({.kind = PRACTICEBOT, .section = HomeLobbyCards::PRACTICEBOT, .needsNetwork = false});
    AddHandler(PRACTICEBOT, OpenPracticeGame);

    AddSingleCardKind({.kind = MATCH_ME,
        .section = HomeLobbyCards::MATCH_ME,
        .makeCard = []() -> Ref<GameCardModelBase> { return Make<MatchMeGameCard>(); }});
    // No opponent is known yet, so the id for searching takes the place of a real user id.
    AddHandler(MATCH_ME, [](Card) {
        OpenVersusScreen(
            SEARCHING_USER_ID, {.StartContext = StartContext::Random, .GameMode = DefaultGameMode()});
    });

    AddSingleCardKind({.kind = MATCH_ME_LIVE,
        .section = HomeLobbyCards::MATCH_ME_LIVE,
        .isAvailable = [] { return Service<ILivePVPService>()->IsFeatureAndMatchMeAvailable(); },
        .makeCard = []() -> Ref<GameCardModelBase> { return Make<MatchMeLiveGameCard>(); },
        .subscribe =
            [](Function<void()> changed) {
                // The reported value is ignored because Reload leads to Init, which asks
                // `isAvailable` again.
                return Service<ILivePVPService>()->OnFeatureAvailabilityChanged.Connect(
                    [changed = std::move(changed)](bool) { changed(); });
            }});
    AddHandler(MATCH_ME_LIVE, [](Card) {
        // Only the GAME route counts as the tray. A tap anywhere else is reported as coming from
        // the lobby.
        const bool isInTray = Service<INavigationService>()->Current()->Route == NavigationRoute::GAME;
        Service<ILivePVPService>()->PublishSysUIAnalytics(isInTray
                ? LivePVPUIAnalytics::MATCH_ME_GAMECARD_EOTT
                : LivePVPUIAnalytics::MATCH_ME_GAMECARD_LOBBY);
        OpenVersusScreen(SEARCHING_USER_ID,
            {.MatchReason = MatchReason::MATCH_ME_LIVE,
                .StartContext = StartContext::Random,
                .GameMode = GameMode::MODERN});
    });

    AddSingleCardKind({.kind = NEWGAME, .section = HomeLobbyCards::NEWGAME, .makeCard = MakeNewGameCard});
    AddHandler(NEWGAME, GoTo(NavigationViews::POPUP_START_GAME_MODE_SELECTION));

    AddSingleCardKind({.kind = NEWGAME_CLASSIC, .section = HomeLobbyCards::NEWGAME_CLASSIC});
    AddHandler(NEWGAME_CLASSIC,
        [](Card) { Service<IPopupsService>()->OpenPopup(Make<UserSearchPopupContent::Config>(true)); });

    AddSingleCardKind(
        {.kind = BACK_TO_LOBBY, .section = HomeLobbyCards::BACK_TO_LOBBY, .needsNetwork = false});
    AddHandler(BACK_TO_LOBBY, GoTo(NavigationViews::LOBBY_HOME));

    AddMatchOfTheDayCard(*this);
    // The card must carry the opponent in UserID, since the handler has no other source for it.
    AddHandler(MOTD, [](Card card) {
        OpenVersusScreen(card->UserID,
            {.MatchReason = MatchReason::MATCH_OF_THE_DAY,
                .StartContext = StartContext::MatchOfTheDay,
                .GameMode = DefaultGameMode()});
    });
    AddHandler(
        LOCKED_ARENAS, [](Card) { Service<ITriggerService>()->CheckTrigger(Triggers::ClickLockedArenas); });
    // The arena replaces the screen only if the lobby is in front with no popup open. Elsewhere it
    // opens as a popup, which leaves a running game in place. The card's Id is passed on as the
    // argument of the view.
    AddHandler(ARENA, [](Card card) {
        bool inLobby = Service<INavigationService>()->Current()->Route == NavigationRoute::LOBBY &&
            !Service<IPopupsService>()->IsPopupOpen();
        Service<INavigationService>()->Navigate(
            inLobby ? NavigationViews::LOBBY_ARENA : NavigationViews::POPUP_ARENA, card->Id);
    });
}

// Ways to connect the game with other services. These cards are shown only while a service is available and
// not connected yet.
void GameCardKinds::AddWaysToConnect() {
    using enum GameCardTemplates;
    // The event makes the provider check again, so the card can go as soon as push is enabled. The
    // two kinds below have no `subscribe` and wait for the next refresh.
    AddSingleCardKind({.kind = PUSH,
        .section = HomeLobbyCards::PUSH,
        .isAvailable = [] { return Service<IPushNotificationService>()->CanAskForPush(); },
        .subscribe = SubscribeTo<PushEnabledEvent>});
    AddHandler(PUSH, GoTo(NavigationViews::PUSH_OPTIN));

    AddSingleCardKind({.kind = FACEBOOK, .section = HomeLobbyCards::FACEBOOK, .isAvailable = [] {
                           Service<IFacebookService> network;
                           return network->IsAvailable() && !network->IsConnected();
                       }});
    AddHandler(FACEBOOK, GoTo(NavigationViews::FACEBOOK_CONNECT));
    // The connection is checked at the tap, not when the card is made, so a player who has
    // connected since then goes straight to the invitations.
    AddHandler(FB_INVITE, [](Card) {
        Service<INavigationService>()->Navigate(Service<IFacebookService>()->IsConnected()
                ? NavigationViews::FACEBOOK_INVITE
                : NavigationViews::FACEBOOK_CONNECT);
    });

    AddSingleCardKind({.kind = ADDRESS_BOOK, .section = HomeLobbyCards::ADDRESS_BOOK, .isAvailable = [] {
                           Service<IAddressBookService> contacts;
                           return contacts->IsEnabled() && !contacts->IsConnected();
                       }});
    AddHandler(ADDRESS_BOOK, [](Card) {
        using enum AddressBookIntegrationPoint;
        const bool inLobby = Service<INavigationService>()->Current()->Route == NavigationRoute::LOBBY;
        Service<IAddressBookService>()->StartAddressBookUIFlow(
            inLobby ? LOBBY_ACTIVE_GAME_CARD : END_OF_TURN_TRAY);
    });
}

// The description is captured by value because providers are created later, one for each list that
// asks.
void GameCardKinds::AddSingleCardKind(SingleCardKind card) {
    AddProvider(card.kind, [card](auto& list) { return std::make_unique<SingleCardProvider>(list, card); });
}

// Only kinds named in `order` can get a provider, so a newly registered kind must be added there
// too, or its cards do not appear and nothing is logged. Kinds in `order` that have no registered
// provider are skipped.
GameCardDataService::Providers GameCardKinds::MakeProviders(GameCardDataService& list) const {
    using enum GameCardTemplates;
    // If a list has too many cards, it drops the first ones, so the kinds at the end have precedence.
    static constexpr GameCardTemplates order[] = {PUSH, MATCH_ME, MOTD, ADDRESS_BOOK, ADVENTURES, GAUNTLET,
        SHOWDOWN, DAILY_PUZZLE, BACK_TO_LOBBY, NEWGAME, NEWGAME_CLASSIC, PRACTICEBOT, NATIVE_INVITE,
        MATCH_HISTORY, DUELS, FACEBOOK, ARENA, MULTIPLAYER, MULTIPLAYER_FEATURE, PVP, BLITZ, MATCH_ME_LIVE,
        EDUCATION, MATCH_ME_BLITZ};
    GameCardDataService::Providers providers;
    for (auto kind : order) {
        if (auto entry = _providers.find(kind); entry != _providers.end()) {
            // The provider keeps a reference to the list, so it must not outlive it.
            providers.push_back(entry->second(list));
        }
    }
    return providers;
}

void GameCardKinds::HandleTap(Card card) const {
    // An action set on the card itself replaces the handler of its kind.
    if (card->Interaction) return card->Interaction();
    auto entry = _handlers.find(card->Template);
    // A kind without a handler is not fatal: the tap is logged and has no other effect.
    if (entry == _handlers.end()) {
        return Log::Warn(Concat("There is no handler for this type of card ", EnumName(card->Template)));
    }
    entry->second(card);
}

}
