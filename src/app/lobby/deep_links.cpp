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

NavigationViews ViewOfGame(const GameDetailDto& game) {
    const NavigationViews view = GameModeExtensions::View(game.GameMode);
    if (view != GAME_ARENA_LEXARO) return view;
    if (game.GameType == GameType::RARADID) return GAME_ARENA_RARADID;
    if (game.GameType == GameType::WORD_FIND) return GAME_ARENA_DAROREDI;
    return view;
}

static Ref<LexaroMatchStartNavigationModel> Versus(Text id, StartContext context) {
    auto data = Make<StartMatchData>();
    data->StartContext = context;
    data->GameMode = Service<ILexaroExpressService>()->DefaultGameMode();
    return Make<LexaroMatchStartNavigationModel>(std::move(id), data);
}

Ref<NavigationModel> MatchStart(Text id, StartContext context) {
    return Versus(std::move(id), context);
}

bool IsUnlocked(Route route) {
    auto* link = FindLink(route);
    return !link || link->lock == FeatureLocks::NONE ||
        !Service<ILevelUpService>()->CheckFeatureLocked(link->lock);
}

// Whether an open popup offers more time or turns for a round that is over otherwise.
static bool IsOfferedToGoOn() {
    Service<IPopupsService> popups;
    for (int i = 0; i < popups->PopupCount(); ++i) {
        const Text name = popups->GetOpenPopupNameByIndex(i);
        if (name.View().ends_with("RoundExtensionPopupContent") || name == "KeepGoingPopupContent") {
            return true;
        }
    }
    return false;
}

bool LosesByLeaving() {
    if (Service<IShowdownService>()->IsPlaying()) return true;
    const auto here = Service<INavigationService>()->Current();
    if (!here || here->Route != NavigationRoute::GAME) return false;
    const auto game = Service<IGameDataService>()->GetGameById(here->Id);
    if (!game || game->IsGameOver()) return IsOfferedToGoOn();
    // The player can go on with these games later.
    if (here->View == GAME_GAUNTLET || here->View == GAME_ARENA_ADVENTURES) return false;
    if (here->View != GAME_LEXARO || Service<ILivePVPService>()->IsConnected()) return true;
    return game->CurrentPlayerId == OwnUserId() && GetParcel<BlitzTimerDataParcel>(game->Data);
}

LocalizableString CostOfLeaving() {
    if (Service<IShowdownService>()->IsPlaying()) return "SHOWDOWN_QUIT_TEXT"_text;
    const auto here = Service<INavigationService>()->Current();
    if (here && here->View == GAME_LEXARO) {
        return Service<ILivePVPService>()->IsConnected() ? "QUIT_APP_TEXT"_text : "QUIT_APP_TIME"_text;
    }
    const bool losesAll = here &&
        (here->View == GAME_ARENA_DUELS || here->View == GAME_ARENA_ADVENTURES ||
            here->View == GAME_GAUNTLET);
    return losesAll ? "QUIT_APP_LOSES"_text : "QUIT_APP_CLOCK"_text;
}

namespace {

Ref<NavigationModel> To(NavigationViews view, Text id = "") {
    return Make<NavigationModel>(view, std::move(id));
}

// Reads the name or the number of a value. NONE for anything else.
template <NamedEnum E>
E Parse(const Text& text) {
    if (auto number = ParseNumber<int>(text)) return EnumDefined(E(*number)) ? E(*number) : E::NONE;
    return ParseEnum<E>(text, true).value_or(E::NONE);
}

// ---- Which game a link means ----

bool IsMyTurn(const GameDetailDto& game) {
    return game.CurrentPlayerId == OwnUserId();
}
bool IsLater(const GameDetailDto& a, const GameDetailDto& b) {
    return a.LastTurnDate && b.LastTurnDate && *a.LastTurnDate > *b.LastTurnDate;
}

bool IsAgainstFriend(const GameDetailDto& game) {
    return std::ranges::any_of(game.Players, [](auto& player) {
        return player->UserId != OwnUserId() &&
            Service<ILexaroPlayerService>()->GetPlayer(player->UserId)->IsFBFriend();
    });
}

Game MostRecentToPlay(bool againstFriend) {
    Game found;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (!IsMyTurn(*game) || game->IsGameOver() || game->GameType != GameType::LEXARO) continue;
        if (!GameModeExtensions::IsPersistentPvP(game->GameMode) ||
            (againstFriend && !IsAgainstFriend(*game))) {
            continue;
        }
        if (!found || IsLater(*game, *found)) found = game;
    }
    return found;
}

Game MostRecentWith(int userId) {
    Game found;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (!game->Player(userId)) continue;
        const bool isPreferred = !found || (IsMyTurn(*game) && !IsMyTurn(*found)) || IsLater(*game, *found);
        if (isPreferred) found = game;
    }
    return found;
}

Game GetGameDetailDtoFromId(const Text& parameter) {
    auto choice = Parse<ExistingGameRoutes>(parameter);
    if (choice != ExistingGameRoutes::NONE) {
        return MostRecentToPlay(choice == ExistingGameRoutes::RECENT_FRIEND_GAME);
    }
    if (auto game = Service<IGameDataService>()->GetGameById(parameter)) return game;
    auto userId = ParseNumber<int>(parameter);
    return userId ? MostRecentWith(*userId) : nullptr;
}

void SearchMatchOfTheDay(bool isNative) {
    auto traits = Service<ILexaroExpressService>()->ModifyTraits(FriendTraits::NONE);
    FriendsQuery query(FriendSortOrder::RECOMMENDED, 1, FriendFilters::MATCH_OF_THEDAY, traits,
        ExpirationCacheType::LONG_EXPIRATION);
    Service<ISocialPlayerService>()->Get(query, [isNative](const ISocialPlayerService::Friends& answer) {
        if (!answer.IsSuccess()) return;
        auto& users = answer.Data.Items;
        auto found = std::ranges::find_if(
            users, [](auto& user) { return user->Source == FriendSource::MATCH_OF_THE_DAY; });
        auto versus =
            Versus(Concat(found == users.end() ? -1 : (*found)->User->UserId), StartContext::MatchOfTheDay);
        versus->LexaroMatchData->MatchReason = MatchReason::MATCH_OF_THE_DAY;
        versus->IsNativeDeepLink = isNative;
        Service<INavigationService>()->Navigate(versus);
    });
}

// ---- One link ----

// Reads one link. Without `execute`, its arguments stay in it.
class Reading {
public:
    Reading(DeepLinkRoute& link, bool execute) : _link(link), _execute(execute) {
        bool beginsWithRoute = ToLower(link.PeekNextParam()) == ToLower(EnumName(link.TopLevelRoute));
        _parameter = link.PeekNextParam(beginsWithRoute).Or("");
    }

    Ref<NavigationModel> Map() {
        switch (_link.TopLevelRoute) {
            case Route::GAME: return GameLink();
            case Route::NEW_GAME: {
                auto versus = NewGameLink();
                versus->IsNativeDeepLink = _link.IsNativeDeeplink;
                return versus;
            }
            case Route::NEWCHAT: return ChatLink();
            case Route::POPUP: return PopupLink();
            case Route::ABSOLUTE_URL: return To(URL, UrlUnescape(Consume()));
            default: break;
        }
        auto* place = FindLink(_link.TopLevelRoute);
        if (!place) return nullptr;
        if (place->find) return place->find(_link, _parameter);
        if (place->argument == Link::IGNORED) return To(place->view, Text(place->id));
        if (place->argument == Link::READ) return To(place->view, _parameter);
        return To(place->view, Consume());
    }

private:
    const Text& Consume() {
        if (_execute && !_parameter.Empty()) _link.GetNextParam();
        return _parameter;
    }

    Ref<NavigationModel> PopupLink() {
        auto view = Parse<NavigationViews>(_parameter);
        const bool isPopup = view > GAME_MAX && view < POPUP_MAX;
        if (!isPopup) return nullptr;
        if (_execute) _link.ClearArgumentQueue();
        return To(view);
    }

    Ref<NavigationModel> GameLink() {
        if (_parameter.Empty()) {
            Log::Error("Could not navigate to to_route from current_route",
                {{"to_route", ""}, {"current_route", Service<INavigationService>()->Current()->Route}});
            SceneLoadedEvent::Raise(SceneLoadedEvent::ERROR);
            return nullptr;
        }
        auto game = GetGameDetailDtoFromId(Consume());
        if (game && Service<ILexaroTurnService>()->CanShowMatchTransition(game)) {
            auto versus = Versus(game->GameId, game->StartContext);
            versus->LexaroMatchData->GameMode = game->GameMode;
            return versus;
        }
        if (game || _link.IsNativeDeeplink) {
            return Make<NavigationModel>(
                GAME_LEXARO, game ? game->GameId : _parameter, _link.IsNativeDeeplink);
        }
        return Versus(Concat(ParseNumber<int>(_parameter).value_or(-1)), StartContext::DeepLink);
    }

    Ref<NavigationModel> NewGameLink() {
        switch (_execute ? Parse<NewGameRoutes>(Consume()) : NewGameRoutes::NONE) {
            case NewGameRoutes::PRACTICE: {
                Ref<NavigationModel> way;
                Service<IJoinGameService>()->GetPracticeBotGameId([&](int botId, auto& running, auto&) {
                    // A new practice game would replace the running one, so the player chooses first.
                    way = running.Empty() ? MatchStart(Concat(botId)) : To(POPUP_SELECT_AI_DIFFICULTY);
                });
                return way;
            }
            case NewGameRoutes::MATCH_ME: return MatchStart("-1", StartContext::Random);
            case NewGameRoutes::MATCH_OF_THE_DAY:
                // NavigateDeepLink is about to remove all popups, so the versus screen must open after that.
                MainThread::Post([isNative = _link.IsNativeDeeplink] { SearchMatchOfTheDay(isNative); });
                return MatchStart(nullptr);
            default: return MatchStart(_parameter);
        }
    }

    Ref<NavigationModel> ChatLink() {
        auto userId = ParseNumber<int>(_parameter);
        if (!userId) return nullptr;
        auto game = Service<IGameDataService>()->GetGameById(_link.LastParam());
        if (!game) game = MostRecentWith(*userId);
        if (!game) return nullptr;
        if (!_execute) return To(ViewOfGame(*game), _parameter);
        auto next =
            Make<DeepLinkRoute>(IDeepLinkService::FormatDeepLink(nullptr, Route::GAME, game->GameId, "CHAT"),
                _link.IsNativeDeeplink);
        // The chat opens by a second link, which is followed after this one.
        MainThread::Post([next] { DomainEvents::Raise(DeepLinkActivatedDomainEvent{next}); });
        _link.ClearArgumentQueue();
        return To(NONE);
    }

    DeepLinkRoute& _link;
    const bool _execute;
    Text _parameter;  // what follows the route's name
};

}

Ref<NavigationModel> GetDeepLinkNavigation(DeepLinkRoute& link, bool execute) {
    if (link.IsNativeDeeplink && Service<ITriggerService>()->FtueRunning()) return nullptr;
    return Reading(link, execute).Map();
}

}
