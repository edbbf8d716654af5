/*
 * Turns links into navigation and tells whether leaving the present place would cost the player
 * something. LinkReader picks out the argument that follows the route's name, then branches on the
 * route; routes without a branch of their own are looked up with FindLink. Game links search the
 * player's games and end at the board or at the versus screen. With `execute`, arguments are used
 * up and further steps may be posted to the main thread, to run after the current navigation.
 * LeadsToPlace checks links by the same parsing but without game data, so a new kind of argument
 * has to be added in both places.
 */
#include "app/lobby/deep_links.h"

#include "app/games/api/start_match.h"
#include "app/lobby/api/join_game_service.h"
#include "app/startup/api/feature.h"
#include "base/encoding.h"
#include "base/unicode.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/express_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/showdown_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

using enum NavigationViews;
using Route = TopLevelRoute;
using Game = Ref<GameDetailDto>;

// The mode decides the view, except that GAME_ARENA_LEXARO is shared by several game types. There
// a RARADID game gets GAME_ARENA_RARADID and a WORD_FIND game GAME_ARENA_DAROREDI, while other
// types keep the shared view.
NavigationViews ViewOfGame(const GameDetailDto& game) {
    const NavigationViews view = GameModeExtensions::View(game.GameMode);
    if (view != GAME_ARENA_LEXARO) return view;
    if (game.GameType == GameType::RARADID) return GAME_ARENA_RARADID;
    if (game.GameType == GameType::WORD_FIND) return GAME_ARENA_DAROREDI;
    return view;
}

// Returns the derived model so that callers can still fill in its match data. The default game
// mode is only a starting value: ReadGameLink replaces it with the mode of an existing game.
static Ref<LexaroMatchStartNavigationModel> MakeVersusNavigation(Text id, StartContext context) {
    auto data = Make<StartMatchData>();
    data->StartContext = context;
    data->GameMode = Service<ILexaroExpressService>()->DefaultGameMode();
    return Make<LexaroMatchStartNavigationModel>(std::move(id), data);
}

Ref<NavigationModel> ToVersusScreen(Text id, StartContext context) {
    return MakeVersusNavigation(std::move(id), context);
}

bool IsUnlocked(Route route) {
    auto* link = FindLink(route);
    // A route that FindLink doesn't know has no lock to check and counts as unlocked.
    return !link || link->lock == FeatureLocks::NONE ||
        !Service<ILevelUpService>()->CheckFeatureLocked(link->lock);
}

// Whether an open popup offers more time or turns for a round that is over otherwise.
static bool IsExtensionOffered() {
    Service<IPopupsService> popups;
    for (int i = 0; i < popups->PopupCount(); ++i) {
        const Text name = popups->GetOpenPopupNameByIndex(i);
        // The first popup is recognised by the end of its name, so any prefix is accepted; the
        // second must match completely.
        if (name.View().ends_with("RoundExtensionPopupContent") || name == "KeepGoingPopupContent") {
            return true;
        }
    }
    return false;
}

bool IsLeavingCostly() {
    // The showdown is asked first because it counts wherever the navigation stands. The later
    // checks need a current place that is a game.
    if (Service<IShowdownService>()->IsPlaying()) return true;
    const auto currentPlace = Service<INavigationService>()->Current();
    if (!currentPlace || currentPlace->Route != NavigationRoute::GAME) return false;
    const auto game = Service<IGameDataService>()->GetGameById(currentPlace->Id);
    // This must come before the check for games that can be continued: even a finished gauntlet is
    // costly to leave while an extension is on offer.
    if (!game || game->IsGameOver()) return IsExtensionOffered();
    // The player can go on with these games later.
    if (currentPlace->View == GAME_GAUNTLET || currentPlace->View == GAME_ARENA_ADVENTURES) return false;
    // Past this line only a GAME_LEXARO game without a live connection is left. It is costly only
    // on the player's own turn and with blitz timer data, so leaving during the opponent's turn
    // returns false.
    if (currentPlace->View != GAME_LEXARO || Service<ILivePVPService>()->IsConnected()) return true;
    return game->CurrentPlayerId == OwnUserId() && GetParcel<BlitzTimerDataParcel>(game->Data);
}

// Chooses only the wording and doesn't check whether leaving costs anything; that is
// IsLeavingCostly's answer. Gauntlet and adventures appear below although a running game of these
// is free to leave, because the offer of an extension makes leaving them costly, too.
LocalizableString CostOfLeaving() {
    if (Service<IShowdownService>()->IsPlaying()) return "SHOWDOWN_QUIT_TEXT"_text;
    const auto currentPlace = Service<INavigationService>()->Current();
    if (currentPlace && currentPlace->View == GAME_LEXARO) {
        return Service<ILivePVPService>()->IsConnected() ? "QUIT_APP_TEXT"_text : "QUIT_APP_TIME"_text;
    }
    const bool losesAll = currentPlace &&
        (currentPlace->View == GAME_ARENA_DUELS || currentPlace->View == GAME_ARENA_ADVENTURES ||
            currentPlace->View == GAME_GAUNTLET);
    return losesAll ? "QUIT_APP_LOSES"_text : "QUIT_APP_CLOCK"_text;
}

namespace {

Ref<NavigationModel> To(NavigationViews view, Text id = "") {
    return Make<NavigationModel>(view, std::move(id));
}

// Reads the name or the number of a value. NONE for anything else.
template <NamedEnum E>
E ParseOrNone(const Text& text) {
    // A text that is a number is settled here: if the enum doesn't define that value, the result
    // is NONE and the text isn't tried as a name.
    if (auto number = ParseNumber<int>(text)) return EnumDefined(E(*number)) ? E(*number) : E::NONE;
    return ParseEnum<E>(text, true).value_or(E::NONE);
}

bool IsPopup(NavigationViews view) {
    // Depends on the order of the enum's values: popups lie between the two markers, which are
    // themselves excluded.
    return view > GAME_MAX && view < POPUP_MAX;
}

// ---- Which game a link means ----

bool IsMyTurn(const GameDetailDto& game) {
    return game.CurrentPlayerId == OwnUserId();
}
bool IsLater(const GameDetailDto& a, const GameDetailDto& b) {
    // False if either date is missing or both are equal. A game without a date therefore neither
    // replaces another by date nor is replaced by one.
    return a.LastTurnDate && b.LastTurnDate && *a.LastTurnDate > *b.LastTurnDate;
}

// One friend among the opponents is enough. The player's own entry is skipped.
bool IsAgainstFriend(const GameDetailDto& game) {
    return std::ranges::any_of(game.Players, [](auto& player) {
        return player->UserId != OwnUserId() &&
            Service<ILexaroPlayerService>()->GetPlayer(player->UserId)->IsFBFriend();
    });
}

// Considers only unfinished LEXARO games of a persistent PvP mode in which it is the player's
// turn. Friends are looked up last, and only if asked for. Null if no game qualifies.
Game LatestGameToPlay(bool againstFriend) {
    Game latest;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (!IsMyTurn(*game) || game->IsGameOver() || game->GameType != GameType::LEXARO) continue;
        if (!GameModeExtensions::IsPersistentPvP(game->GameMode) ||
            (againstFriend && !IsAgainstFriend(*game))) {
            continue;
        }
        if (!latest || IsLater(*game, *latest)) latest = game;
    }
    return latest;
}

// Finished games count, too. Each game is only compared with the one preferred so far, so the order of the
// list matters.
Game LatestGameWith(int userId) {
    Game latest;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (!game->Player(userId)) continue;
        // Being the player's turn beats a later date only when the game comes second. Take A, the
        // player's turn with an older date, and B, the opponent's turn with a newer one: the order
        // B, A gives A, but the order A, B gives B, because B is later.
        const bool isPreferred =
            !latest || (IsMyTurn(*game) && !IsMyTurn(*latest)) || IsLater(*game, *latest);
        if (isPreferred) latest = game;
    }
    return latest;
}

// The first reading that fits wins: a named choice, then a game's id, then the number of a user. A
// named choice without a matching game gives null and doesn't fall through to the other readings.
Game GetGameDetailDtoFromId(const Text& parameter) {
    auto choice = ParseOrNone<ExistingGameRoutes>(parameter);
    if (choice != ExistingGameRoutes::NONE) {
        return LatestGameToPlay(choice == ExistingGameRoutes::RECENT_FRIEND_GAME);
    }
    if (auto game = Service<IGameDataService>()->GetGameById(parameter)) return game;
    auto userId = ParseNumber<int>(parameter);
    return userId ? LatestGameWith(*userId) : nullptr;
}

void OpenMatchOfTheDay(bool isNative) {
    auto traits = Service<ILexaroExpressService>()->ModifyTraits(FriendTraits::NONE);
    FriendsQuery query(FriendSortOrder::RECOMMENDED, 1, FriendFilters::MATCH_OF_THEDAY, traits,
        ExpirationCacheType::LONG_EXPIRATION);
    Service<ISocialPlayerService>()->Get(query, [isNative](const ISocialPlayerService::Friends& answer) {
        // Without an answer nothing more is opened, and the versus screen that ReadNewGameLink has
        // already returned remains the result of the link.
        if (!answer.IsSuccess()) return;
        auto& users = answer.Data.Items;
        // The answer may hold users from other sources, so the source is checked. If none fits,
        // the opponent's id is -1, the same id that MATCH_ME passes on.
        auto suggestion = std::ranges::find_if(
            users, [](auto& user) { return user->Source == FriendSource::MATCH_OF_THE_DAY; });
        auto versus =
            MakeVersusNavigation(Concat(suggestion == users.end() ? -1 : (*suggestion)->User->UserId),
                StartContext::MatchOfTheDay);
        versus->LexaroMatchData->MatchReason = MatchReason::MATCH_OF_THE_DAY;
        versus->IsNativeDeepLink = isNative;
        Service<INavigationService>()->Navigate(versus);
    });
}

// ---- One link ----

// Reads one link. Without `execute`, its arguments stay in it.
class LinkReader {
public:
    LinkReader(DeepLinkRoute& link, bool execute) : _link(link), _execute(execute) {
        // The queue may still begin with the route's name. For "GAME/123" the comparison is true
        // and serves as index 1, which gives "123"; if the name is gone, index 0 gives "123" as
        // well.
        bool beginsWithRoute = ToLower(link.PeekArgument()) == ToLower(EnumName(link.TopLevelRoute));
        _parameter = link.PeekArgument(beginsWithRoute).Or("");
    }

    Ref<NavigationModel> Read() {
        switch (_link.TopLevelRoute) {
            case Route::GAME: return ReadGameLink();
            case Route::NEW_GAME: {
                auto versus = ReadNewGameLink();
                versus->IsNativeDeepLink = _link.IsNativeDeeplink;
                return versus;
            }
            case Route::NEWCHAT: return ReadChatLink();
            case Route::POPUP: return ReadPopupLink();
            case Route::ABSOLUTE_URL: return To(URL, UrlUnescape(ConsumeParameter()));
            default: break;
        }
        // The remaining routes are described by their entry. A `find` function takes precedence
        // over the entry's `argument` setting. READ passes the parameter on but leaves it in the
        // link even with `execute`, unlike the last case.
        auto* link = FindLink(_link.TopLevelRoute);
        if (!link) return nullptr;
        if (link->find) return link->find(_link, _parameter);
        if (link->argument == Link::IGNORED) return To(link->view, Text(link->id));
        if (link->argument == Link::READ) return To(link->view, _parameter);
        return To(link->view, ConsumeParameter());
    }

private:
    // Returns the copy made by the constructor, so the text stays usable after the link's queue
    // has moved on.
    const Text& ConsumeParameter() {
        if (_execute && !_parameter.Empty()) _link.GetNextParam();
        return _parameter;
    }

    Ref<NavigationModel> ReadPopupLink() {
        auto view = ParseOrNone<NavigationViews>(_parameter);
        // Other views are refused even if they exist, so a POPUP link can't open a board or a
        // lobby page.
        if (!IsPopup(view)) return nullptr;
        if (_execute) _link.ClearArgumentQueue();
        return To(view);
    }

    Ref<NavigationModel> ReadGameLink() {
        if (_parameter.Empty()) {
            Log::Error("Could not navigate to to_route from current_route",
                {{"to_route", ""}, {"current_route", Service<INavigationService>()->Current()->Route}});
            SceneLoadedEvent::Raise(SceneLoadedEvent::ERROR);
            return nullptr;
        }
        auto game = GetGameDetailDtoFromId(ConsumeParameter());
        // The versus screen comes before the board here, with the context and mode of the game
        // itself instead of the defaults.
        if (game && Service<ILexaroTurnService>()->CanShowMatchTransition(game)) {
            auto versus = MakeVersusNavigation(game->GameId, game->StartContext);
            versus->LexaroMatchData->GameMode = game->GameMode;
            return versus;
        }
        // A known game goes straight to the board. A native link does so even if the game isn't in
        // the player's list, with the parameter itself as the id.
        if (game || _link.IsNativeDeeplink) {
            return Make<NavigationModel>(
                GAME_LEXARO, game ? game->GameId : _parameter, _link.IsNativeDeeplink);
        }
        // Within the client, a parameter that matches no game is taken for an opponent: "12345"
        // leads to the versus screen for 12345, and a text that isn't a number leads to -1.
        return MakeVersusNavigation(
            Concat(ParseNumber<int>(_parameter).value_or(-1)), StartContext::DeepLink);
    }

    Ref<NavigationModel> ReadNewGameLink() {
        // Without `execute` the parameter isn't interpreted, so a mere query neither asks for a
        // practice game nor posts the match of the day. It gets the versus screen with the
        // parameter as the id.
        switch (_execute ? ParseOrNone<NewGameRoutes>(ConsumeParameter()) : NewGameRoutes::NONE) {
            case NewGameRoutes::PRACTICE: {
                Ref<NavigationModel> navigation;
                // The callback writes to a local variable by reference, so it has to run before
                // the call returns.
                Service<IJoinGameService>()->GetPracticeBotGameId([&](int botId, auto& running, auto&) {
                    // A new practice game would replace the running one, so the player chooses first.
                    navigation =
                        running.Empty() ? ToVersusScreen(Concat(botId)) : To(POPUP_SELECT_AI_DIFFICULTY);
                });
                return navigation;
            }
            case NewGameRoutes::MATCH_ME: return ToVersusScreen("-1", StartContext::Random);
            case NewGameRoutes::MATCH_OF_THE_DAY:
                // NavigateDeepLink is about to remove all popups, so the versus screen must open after that.
                MainThread::Post([isNative = _link.IsNativeDeeplink] { OpenMatchOfTheDay(isNative); });
                return ToVersusScreen(nullptr);
            default: return ToVersusScreen(_parameter);
        }
    }

    Ref<NavigationModel> ReadChatLink() {
        auto userId = ParseNumber<int>(_parameter);
        if (!userId) return nullptr;
        // The link's last argument may name the game. If it names none that is known, the
        // preferred game with this user is taken, and without one the link leads nowhere.
        auto game = Service<IGameDataService>()->GetGameById(_link.LastArgument());
        if (!game) game = LatestGameWith(*userId);
        if (!game) return nullptr;
        // A query learns which view would open, but the model carries the user's number and not
        // the game's id.
        if (!_execute) return To(ViewOfGame(*game), _parameter);
        auto chatLink =
            Make<DeepLinkRoute>(IDeepLinkService::FormatDeepLink(nullptr, Route::GAME, game->GameId, "CHAT"),
                _link.IsNativeDeeplink);
        // The chat opens by a second link, which is followed after this one.
        MainThread::Post([chatLink] { DomainEvents::Raise(DeepLinkActivatedDomainEvent{chatLink}); });
        _link.ClearArgumentQueue();
        // NONE differs from null: the link was valid, but the posted link does the opening.
        return To(NONE);
    }

    DeepLinkRoute& _link;
    const bool _execute;
    Text _parameter;  // what follows the route's name
};

}

bool LeadsToPlace(const Text& link) {
    const DeepLinkRoute route(link);
    // The link has just been made from its text, so index 0 is still the route's name and 1 the
    // argument.
    const Text argument = route.PeekArgument(1);
    const bool isNumber = ParseNumber<int>(argument).has_value();
    switch (route.TopLevelRoute) {
        case Route::UNKNOWN: return false;
        case Route::GAME:
            return isNumber || ParseOrNone<ExistingGameRoutes>(argument) != ExistingGameRoutes::NONE;
        case Route::NEW_GAME:
            // An argument is optional here: "NEW_GAME" alone opens the versus screen, whereas
            // "ABSOLUTE_URL" alone is refused below.
            return argument.Empty() || isNumber ||
                ParseOrNone<NewGameRoutes>(argument) != NewGameRoutes::NONE;
        case Route::NEWCHAT: return isNumber;
        case Route::POPUP: return IsPopup(ParseOrNone<NavigationViews>(argument));
        case Route::ABSOLUTE_URL: return !argument.Empty();
        default: return FindLink(route.TopLevelRoute) != nullptr;
    }
}

Ref<NavigationModel> GetDeepLinkNavigation(DeepLinkRoute& link, bool execute) {
    // Only links from outside are held back during this time; those within the client are still
    // read.
    if (link.IsNativeDeeplink && Service<ITriggerService>()->FtueRunning()) return nullptr;
    return LinkReader(link, execute).Read();
}

}
