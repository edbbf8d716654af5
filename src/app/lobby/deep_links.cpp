#include "app/lobby/deep_links.h"

#include "app/games/api/start_match.h"
#include "base/encoding.h"
#include "base/unicode.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/daily_puzzle_service.h"
#include "modes/api/express_service.h"
#include "modes/api/masters_service.h"
#include "modes/api/multiplayer_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game_requests.h"
#include "sdk/ads/api/offer_wall.h"
#include "social/api/game_rooms_service.h"
#include "social/api/inbox_service.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

using enum NavigationViews;
using Route = TopLevelRoute;
using Game = Ref<GameDetailDto>;

NavigationViews ViewOfGame(const GameDetailDto& game) {
    const NavigationViews view = GameModeExtensions::View(game.GameMode);
    if (view != GAME_ARENA_LEXARO) return view;
    return game.GameType == GameType::RARADID ? GAME_ARENA_RARADID : game.GameType == GameType::WORD_FIND ? GAME_ARENA_DAROREDI : view;
}

static Ref<LexaroMatchStartNavigationModel> Versus(Text id, StartContext context) {
    auto data = Make<StartMatchData>();
    data->StartContext = context;
    data->GameMode = Service<ILexaroExpressService>()->DefaultGameMode();
    return Make<LexaroMatchStartNavigationModel>(std::move(id), data);
}

Ref<NavigationModel> MatchStart(Text id, StartContext context) { return Versus(std::move(id), context); }

bool IsUnlocked(Route route) {
    constexpr std::pair<Route, FeatureLocks> locks[] = {
        {Route::SOCIAL_LOBBY, FeatureLocks::SOCIAL}, {Route::GAME_TYPES_LOBBY, FeatureLocks::ARENAS},
        {Route::CHALLENGES, FeatureLocks::CHALLENGES}, {Route::DUELS_LOBBY, FeatureLocks::DUELS}, {Route::LEAGUES, FeatureLocks::LEAGUES}};
    return std::ranges::none_of(locks, [&](auto& lock) { return lock.first == route && Service<ILevelUpService>()->CheckFeatureLocked(lock.second); });
}

namespace {

// ---- Links that only name a place ----

enum class IdFrom { Table, Parameter, ConsumedParameter };
constexpr struct Place {
    Route route;
    NavigationViews view;
    std::string_view id = "";
    IdFrom idFrom = IdFrom::Table;
} places[] = {
    {Route::HOME_LOBBY, LOBBY_HOME},
    {Route::SOCIAL_LOBBY, POPUP_FRIENDS_PAGE},
    {Route::GAME_TYPES_LOBBY, LOBBY_ARENA},
    {Route::INBOX_LOBBY, POPUP_INBOX},
    {Route::BOARD_LOBBY, POPUP_LOBBY_TILES, "", IdFrom::Parameter},
    {Route::BOARD_DETAIL_LOBBY, POPUP_BOARD_DETAILS, "", IdFrom::ConsumedParameter},
    {Route::CHALLENGES, LOBBY_CHALLENGES},
    {Route::DAILY_TOURNAMENT_LOBBY, LOBBY_ARENA, NavigationConstantsIDS::DAILY_TOURNAMENT},
    {Route::PROFILE, POPUP_PROFILE, "", IdFrom::ConsumedParameter},
    {Route::RARADID, LOBBY_ARENA, NavigationConstantsIDS::ARENA_RARADID},
    {Route::SIT_AND_GO_LOBBY_RARADID, LOBBY_ARENA, NavigationConstantsIDS::ARENA_RARADID},
    {Route::SIT_AND_GO_LOBBY_LEXARO, LOBBY_ARENA, NavigationConstantsIDS::ARENA_LEXARO},
    {Route::SIT_AND_GO_LOBBY_WORD_FIND, LOBBY_ARENA, NavigationConstantsIDS::ARENA_DAROREDI},
    {Route::COIN_STORE, LOBBY_STORE, NavigationConstantsIDS::STORE_COINS},
    {Route::BOOST_STORE, LOBBY_STORE, NavigationConstantsIDS::STORE_GEMS},
    {Route::GEM_STORE, LOBBY_STORE, NavigationConstantsIDS::STORE_GEMS},
    {Route::SHOP_BUNDLES, LOBBY_STORE, "BundleStore"},
    {Route::SHOP_GEMS, LOBBY_STORE, "GemStore"},
    {Route::SHOP_CHESTS, LOBBY_STORE, "ChestStore"},
    {Route::SHOP_BONUS, LOBBY_STORE, "SpecialOfferStore"},
    {Route::SHOP_MORE_OFFERS, LOBBY_STORE, "FreeOffers"},
    {Route::HELP, HELP},
    {Route::FACEBOOK_CONNECT, FACEBOOK_CONNECT},
    {Route::RATE_US_POPUP, POPUP_RATE_US},
    {Route::MATCH_HISTORY, POPUP_MATCH_HISTORY},
    {Route::DUELS_LOBBY, POPUP_DUELS_MATCH_START},
    {Route::DUELS_EVENT_MATCH_START_POPUP, POPUP_DUELS_MATCH_START},
    {Route::EDUCATION_LOBBY, POPUP_EDUCATION_LOBBY},
    {Route::EVENTS_LOBBY, LOBBY_EVENTS},
    {Route::APPSTORE_PAGE, APP_STORE_PAGE},
    {Route::DYNAMIC_CONTENT_DEEPLINKID, DYNAMIC, "", IdFrom::ConsumedParameter},
    {Route::PUSH_OPTIN_PREPOP, POPUP_PUSH_OPTIN},
    {Route::PUSH_OPTIN, PUSH_OPTIN},
    {Route::RATE_US, RATE_US},
    {Route::TILES_INVENTORY, POPUP_VANITY_TILES_INVENTORY},
    {Route::FRAMES_INVENTORY, POPUP_VANITY_FRAMES_INVENTORY},
    {Route::LEAGUES, LOBBY_LEAGUES},
    {Route::DAILY_POINT_CHEST, POPUP_DAILY_CHEST},
    {Route::SOCIAL_VIP_UPSELL, POPUP_SOCIAL_VIP},
    {Route::QUEST_INFO, POPUP_QUEST, "", IdFrom::Parameter},
    {Route::EXERCISES, POPUP_EXERCISES},
    {Route::FAQ_SECTION, FAQ_SECTION, "", IdFrom::Parameter},
    {Route::FAQ_ARTICLE, FAQ_ARTICLE, "", IdFrom::Parameter},
    {Route::SELECT_GAMEMODE_POPUP, POPUP_SELECT_GAMEMODE_EXPRESS},
    {Route::ADVENTURES_LOBBY, POPUP_ADVENTURES_LOBBY},
    {Route::SHOWDOWN_LOBBY, POPUP_SHOWDOWN_EVENT_LOBBY},
    {Route::ADDRESS_BOOK, POPUP_ADDRESS_BOOK_FLOW},
    {Route::ADDRESS_BOOK_PHONE, POPUP_ADDRESS_BOOK_FLOW_VALIDATE_PHONE},
    {Route::SELECT_AI_DIFFICULTY, POPUP_SELECT_AI_DIFFICULTY},
    {Route::GAMEROOMS_TOURNAMENT, POPUP_TOURNAMENT_LOBBY, "", IdFrom::Parameter},
};

Ref<NavigationModel> To(NavigationViews view, Text id = "") { return Make<NavigationModel>(view, std::move(id)); }

template <NamedEnum E>
E Parse(const Text& text) {  // by its name or its number; NONE for anything else
    auto number = ParseNumber<int>(text);
    return number ? (EnumDefined(E(*number)) ? E(*number) : E::NONE) : ParseEnum<E>(text, true).value_or(E::NONE);
}

// ---- Which game is meant ----

bool IsMyTurn(const GameDetailDto& game) { return game.CurrentPlayerId == OwnUserId(); }
bool IsLater(const GameDetailDto& a, const GameDetailDto& b) { return a.LastTurnDate && b.LastTurnDate && *a.LastTurnDate > *b.LastTurnDate; }

bool IsAgainstFriend(const GameDetailDto& game) {
    return std::ranges::any_of(game.Players, [](auto& player) {
        return player->UserId != OwnUserId() && Service<ILexaroPlayerService>()->GetPlayer(player->UserId)->IsFBFriend();
    });
}

Game MostRecentToPlay(bool againstFriend) {
    Game found;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (!IsMyTurn(*game) || game->IsGameOver() || game->GameType != GameType::LEXARO) continue;
        if (!GameModeExtensions::IsPersistentPvP(game->GameMode) || (againstFriend && !IsAgainstFriend(*game))) continue;
        if (!found || IsLater(*game, *found)) found = game;
    }
    return found;
}

Game MostRecentWith(int userId) {
    Game found;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (game->Player(userId) && (!found || (IsMyTurn(*game) && !IsMyTurn(*found)) || IsLater(*game, *found))) found = game;
    }
    return found;
}

Game GetGameDetailDtoFromId(const Text& parameter) {
    auto choice = Parse<ExistingGameRoutes>(parameter);
    if (choice != ExistingGameRoutes::NONE) return MostRecentToPlay(choice == ExistingGameRoutes::RECENT_FRIEND_GAME);
    if (auto game = Service<IGameDataService>()->GetGameById(parameter)) return game;
    auto userId = ParseNumber<int>(parameter);
    return userId ? MostRecentWith(*userId) : nullptr;
}

// ---- What a link does by itself ----

void OpenMultiplayerLobby() {
    Service<IMultiplayerService>()->OpenMultiplayerLobbyPopup(MultiplayerAnalytics::CurrentScreen());
}

void ShowOfferWall() {
    Service<IOfferWallService>()->ShowOfferWall([](bool shown) {
        if (!shown) return;
        Service<IOfferWallService>()->PreloadOfferWall();
        Service<ITriggerService>()->CheckTrigger("CLICK_OFFERWALL");
    });
}

void SearchMatchOfTheDay() {
    auto traits = Service<ILexaroExpressService>()->ModifyTraits(FriendTraits::NONE);
    FriendsQuery query(FriendSortOrder::RECOMMENDED, 1, FriendFilters::MATCH_OF_THEDAY, traits, ExpirationCacheType::LONG_EXPIRATION);
    Service<ISocialPlayerService>()->Get(query, [](const ISocialPlayerService::Friends& answer) {
        if (!answer.IsSuccess()) return;
        auto& users = answer.Data.Items;
        auto found = std::ranges::find_if(users, [](auto& user) { return user->Source == FriendSource::MATCH_OF_THE_DAY; });
        auto versus = Versus(Concat(found == users.end() ? -1 : (*found)->User->UserId), StartContext::MatchOfTheDay);
        versus->LexaroMatchData->MatchReason = MatchReason::MATCH_OF_THE_DAY;
        Service<INavigationService>()->Navigate(versus);
    });
}

// Whoever follows a link takes all popups away first.
void Later(void (*open)()) { MainThread::Post(open); }

// ---- One link ----

class Reading {
public:
    Reading(DeepLinkRoute& link, bool execute) : _link(link), _execute(execute) {
        bool beginsWithRoute = ToLower(link.PeekNextParam()) == ToLower(EnumName(link.TopLevelRoute));
        _parameter = link.PeekNextParam(beginsWithRoute).Or("");
    }

    Ref<NavigationModel> Map() {
        switch (_link.TopLevelRoute) {
            case Route::GAME: return GameLink();
            case Route::NEW_GAME: return NewGameLink();
            case Route::NEWCHAT: return ChatLink();
            case Route::POPUP: return PopupLink();
            case Route::ABSOLUTE_URL: return To(URL, UrlUnescape(Consume()));
            case Route::ACCOUNT: return To(POPUP_ACCOUNT_RECOVERY, _link.GetNamedParam("s"));
            case Route::TILES_LOBBY: return To(Service<ICollectionsService>()->GetLobbyNavigationView());
            case Route::LEXARO_MASTERS: return Service<ILexaroMastersService>()->IsReady() ? To(POPUP_MASTERS) : nullptr;
            case Route::GAMEROOMS: return GameRoomLink();
            case Route::DAILY_PUZZLE: return Service<IDailyPuzzleService>()->GoToGame(DailyPuzzleCreationFunnel::Deeplink), To(NONE);
            case Route::MULTIPLAYER_MATCHMAKING_POPUP: return Later(OpenMultiplayerLobby), To(NONE);
            case Route::OFFERWALL: return ShowOfferWall(), nullptr;
            case Route::INBOX_LOBBY:
                if (_link.IsNativeDeeplink) Service<IInboxService>()->MarkDirtyCache();
                break;
            case Route::SOCIAL_LOBBY:
                if (Service<IGameRoomsService>()->IsConfigEnabled()) {
                    Log::Warn("Trying to navigate to Social Lobby with the gamerooms feature enabled", {{"id", _parameter}});
                }
                break;
            default: break;
        }
        auto* place = std::ranges::find(places, _link.TopLevelRoute, &Place::route);
        if (place == std::end(places)) return nullptr;
        if (place->idFrom == IdFrom::Table) return To(place->view, place->id);
        return To(place->view, place->idFrom == IdFrom::Parameter ? _parameter : Consume());
    }

private:
    const Text& Consume() {
        if (_execute && !_parameter.Empty()) _link.GetNextParam();
        return _parameter;
    }

    Ref<NavigationModel> PopupLink() {
        auto view = Parse<NavigationViews>(_parameter);
        if (view <= GAME_MAX || view >= POPUP_MAX) return nullptr;
        if (_execute) _link.ClearArgumentQueue();
        return To(view);
    }

    Ref<NavigationModel> GameLink() {
        if (_parameter.Empty()) {
            Log::Error("Could not navigate to to_route from current_route", {{"to_route", ""}, {"current_route", Service<INavigationService>()->Current()->Route}});
            SceneLoadedEvent::Raise(SceneLoadedEvent::ERROR);
            return nullptr;
        }
        auto game = GetGameDetailDtoFromId(Consume());
        if (game && Service<ILexaroTurnService>()->CanShowMatchTransition(game)) {
            auto versus = Versus(game->GameId, game->StartContext);
            versus->LexaroMatchData->GameMode = game->GameMode;
            return versus;
        }
        if (game || _link.IsNativeDeeplink) return Make<NavigationModel>(GAME_LEXARO, game ? game->GameId : _parameter, _link.IsNativeDeeplink);
        return Versus(Concat(ParseNumber<int>(_parameter).value_or(-1)), StartContext::DeepLink);
    }

    Ref<NavigationModel> NewGameLink() {
        switch (_execute ? Parse<NewGameRoutes>(Consume()) : NewGameRoutes::NONE) {
            case NewGameRoutes::PRACTICE: {
                auto bot = Service<IBotService>()->GetSingleBotByIdentity(BotIdentity::PRACTICE, false);
                return MatchStart(Concat(bot ? bot->UserId : -1));
            }
            case NewGameRoutes::MATCH_ME: return MatchStart("-1", StartContext::Random);
            case NewGameRoutes::MATCH_OF_THE_DAY: return Later(SearchMatchOfTheDay), MatchStart(nullptr);
            default: return MatchStart(_parameter);
        }
    }

    Ref<NavigationModel> GameRoomLink() {
        Service<IGameRoomsService> rooms;
        if (!rooms->IsConfigEnabled()) {
            Log::Warn("Trying to navigate to GameRooms with the feature disabled", {{"id", _parameter}});
            return To(LOBBY_HOME);
        }
        if (!_parameter.Empty()) return To(POPUP_GAME_ROOM_LOBBY, _parameter);
        return To(rooms->IsInFooter() ? LOBBY_GAME_ROOMS : POPUP_GAME_ROOM_MAIN);
    }

    Ref<NavigationModel> ChatLink() {
        auto userId = ParseNumber<int>(_parameter);
        if (!userId) return nullptr;
        auto game = Service<IGameDataService>()->GetGameById(_link.LastParam());
        if (!game) game = MostRecentWith(*userId);
        if (!game) return nullptr;
        if (!_execute) return To(ViewOfGame(*game), _parameter);
        auto next = IDeepLinkService::FormatDeepLink(nullptr, Route::GAME, game->GameId, "CHAT");
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(next, _link.IsNativeDeeplink)});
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
