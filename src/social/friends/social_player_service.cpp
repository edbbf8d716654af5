/*
 * Answers queries for lists of friends from a cache or from the server. Get tries the cache, then
 * joins an equal query that is still waiting, and otherwise queues a new one. At the end of the
 * frame the queued queries go out together, and OnBatchAnswered matches the answers to them,
 * stores them and calls back. Events that make the lists outdated lead to ClearCaches, which also
 * cancels the waiting queries. The suggestions are built on these queries and merged on demand,
 * while SearchFriendsWithNoCache goes past both cache and queue.
 */
#include "social/friends/social_player_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/mvvm/parallel_action_task.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/express_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/services/disk_cache_proxy.h"
#include "rules/play/api/records/game.h"
#include "social/api/chat_room_service.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/settings.h"
#include "social/api/social_player_model.h"

namespace Lexaro {

using Friends = ISocialPlayerService::Friends;

// MaxSuggestions is both the page size of two suggestion queries and the limit of the merged list.
static constexpr int MaxSuggestions = 20, RecommendedCount = 13;

static Friends Failure(Ref<Error> error) {
    // An answer can lack an error, for example if the batch succeeded but held nothing for a
    // query. The code is read from the error below, so there must be one.
    if (!error) error = Errors::General::InvalidResponse;
    return {HarbixDataState::ERROR, error->ErrorCode};
}

static Friends PageOf(const FriendsModuleResponse& response, HarbixDataState state) {
    return response.IsSuccess ? Friends({response.Friends, response.Total}, state) : Failure(response.Error);
}

// Equal queries have the same key. The locale isn't part of it, because Get removes it from all queries.
static Text KeyOf(const FriendsModuleRequest& r) {
    // Order 1, take 10, filter 3, no traits, no skip and no search give "1-10-3-0-0-". The search
    // text comes last, so dashes in it can't be mistaken for separators. The key also names the
    // entry in the disk cache, so after a change to the format or to the enum numbers, stored
    // answers are no longer found or belong to another query.
    return Concat(
        int(r.Order), '-', r.Take, '-', int(r.Filter), '-', int(r.Traits), '-', r.Skip, '-', r.Search);
}

// The answers in a batch are recognized by the fields that they repeat from the request. The order
// is left out here, because FindAnswer treats it as a preference only.
static bool IsAnswerTo(const FriendsModuleResponse& answer, const FriendsModuleRequest& request) {
    return answer.Filter == request.Filter && answer.Traits == request.Traits &&
        answer.Take == request.Take && answer.Skip == request.Skip &&
        answer.Search.View() == request.Search.View();
}

// Returns null if there is no answer to the request. If none has the requested order, one with another order
// is used.
static Ref<FriendsModuleResponse> FindAnswer(
    const std::vector<Ref<FriendsModuleResponse>>& answers, const FriendsModuleRequest& request) {
    Ref<FriendsModuleResponse> inOtherOrder;
    for (auto& answer : answers) {
        if (!IsAnswerTo(*answer, request)) continue;
        // An exact match wins even if it comes after one with another order. Otherwise the first
        // match is kept as the substitute.
        if (answer->SortOrder == request.Order) return answer;
        if (!inOtherOrder) inOtherOrder = answer;
    }
    return inOtherOrder;
}

// Shared by the initial requests and the suggestions. Both must build the same key, so that the
// second one joins the first or finds its answer in the cache.
static FriendsQuery CarouselQuery() {
    return {FriendSortOrder::CAROUSEL, RecommendedCount,
        AllFriends | FriendFilters::RECOMMENDED | FriendFilters::MATCH_OF_THEDAY,
        Service<ILexaroExpressService>()->ModifyTraits(FriendTraits::NOT_ACTIVE_OPPONENT),
        ExpirationCacheType::LONG_EXPIRATION};
}

void SocialPlayerService::Init() {
    // After this handler the suggestions stay empty until UpdateSuggestedOnlinePlayers runs again;
    // the other handler runs it at once.
    auto clear = [this](auto&) { ClearCaches(); };
    auto clearAndReload = [this](auto&) {
        ClearCaches();
        UpdateSuggestedOnlinePlayers();
    };
    _connections +=
        Service<IDynamicConfigService>()->OnUpdate.Connect([] { SocialLayoutConfigEvent::Raise(); });
    _connections += DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>(clear);
    _connections += DomainEvents::RegisterDomainEventHandler<RefreshCacheEvent>(clear);
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroLanguageEvent>(clear);
    _connections += DomainEvents::RegisterDomainEventHandler<FacebookDetachedEvent>(clear);
    _connections += DomainEvents::RegisterDomainEventHandler<DefaultGameModeChangedEvent>(clear);
    _connections += DomainEvents::RegisterDomainEventHandler<FacebookAttachedEvent>(clearAndReload);
    _connections += DomainEvents::RegisterDomainEventHandler<EventCardClearEvent>(clearAndReload);
    _connections += DomainEvents::RegisterDomainEventHandler<ClearSocialPlayerCacheEvent>(clearAndReload);
    _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomUserBlockStateChanged>(clearAndReload);
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroFavoriteStateChangedEvent>([this](auto& e) {
            // The count is adjusted here instead of being requested again. It changes before
            // ClearCaches raises its event, so listeners already read the new number.
            _favoritesCount += e.IsFavorite ? 1 : -1;
            ClearCaches();
        });

    Service<ILexaroPlayerService>()->GetFavoritesCount([self = Weak(this)](const HarbixResponse<int>& count) {
        if (self && count.IsSuccess()) self->_favoritesCount = count.Data;
    });
    CacheInitialRequests();
    // Runs in the same frame as the initial requests, so the queries of both share a batch. With
    // an empty cache these are five, not six, because the carousel query is in both.
    UpdateSuggestedOnlinePlayers();
}

static const ComponentKind<SocialLayoutConfig> layoutKind{DynamicComponentType::LOBBY_SOCIAL_CONFIG};

Ref<SocialLayoutConfig> SocialPlayerService::Config() const {
    auto configs = Service<IDynamicConfigService>()->GetAll(layoutKind, false);
    // Without a config, callers get one with default values instead of null. If there are several,
    // the first counts.
    return configs.empty() ? Make<SocialLayoutConfig>() : configs.front();
}

// Fills the cache at the start. Queries without a valid answer in the cache are sent in one batch. If a
// screen makes one of them in the meantime, it gets the same answer.
void SocialPlayerService::CacheInitialRequests() {
    using enum FriendFilters;
    auto traits = [](FriendTraits traits) { return Service<ILexaroExpressService>()->ModifyTraits(traits); };
    const FriendsQuery queries[] = {
        CarouselQuery(),
        {FriendSortOrder::RECOMMENDED, RecommendedCount, RECOMMENDED | MATCH_OF_THEDAY,
            traits(FriendTraits::NONE), ExpirationCacheType::LONG_EXPIRATION},
        {FriendSortOrder::DEFAULT, 10, AllFriends, traits(FriendTraits::ONLINE),
            ExpirationCacheType::SHORT_EXPIRATION},
    };
    Log::Info("CacheInitialRequests", {{"cache_initial_requests", int(std::size(queries))}});
    for (auto& query : queries) Get(query, nullptr);
}

void SocialPlayerService::ClearCaches() {
    Log::Info("Clearing SocialPlayerService cache and requests");
    _suggested = {};
    // Answers on disk may belong to keys that have no entry in _caches yet, so the loop below
    // can't reach them. With this flag, GetOrCreateCache empties such an entry when it creates it.
    _flushNewCaches = true;
    for (auto& [key, cache] : _caches) cache.Reset();
    _caches.clear();
    // The list is emptied before the callbacks run, because a callback may call Get at once, as
    // the player list does after a cancellation. Its new query then goes into the fresh list and
    // isn't cancelled, and the loop doesn't run over a list that grows.
    for (auto& cancelled : std::exchange(_pendingQueries, {})) {
        for (auto& callback : cancelled->callbacks) {
            callback(Failure(Errors::General::UserCancelledOperation));
        }
    }
    // Raised last, so that listeners who ask again find neither old answers nor cancelled queries.
    SocialPlayerCacheClearedEvent::Raise();
}

// ---- The cache ----

ServiceCache<FriendsModuleResponse>* SocialPlayerService::GetOrCreateCache(const FriendsQuery& query) {
    // Searches and later pages aren't cached, so callers must expect null.
    if (!query.Request->Search.Empty() || query.Request->Skip != 0) return nullptr;
    const Text key = KeyOf(*query.Request);
    if (auto cached = _caches.find(key); cached != _caches.end()) return &cached->second;

    // One expired friend makes the whole answer invalid. An expiration at exactly the current
    // server time counts as expired, and friends without one never expire.
    auto nobodyHasExpired = [](const FriendsModuleResponse& cachedAnswer) {
        return std::ranges::all_of(cachedAnswer.Friends, [](auto& user) {
            return !user->Expiration || *user->Expiration > Clock::Instance()->ServerTime();
        });
    };
    // The cache needs no function that asks the server, because OnBatchAnswered stores the answers.
    auto file =
        Make<DiskCacheProxy<FriendsModuleResponse>>(CacheKey("SocialPlayerService." + key, 1), nullptr);
    auto& cache = _caches.try_emplace(key, file, nullptr, nobodyHasExpired).first->second;
    const int minutes = query.ExpirationCacheType == ExpirationCacheType::LONG_EXPIRATION
        ? Settings::SocialPlayerServiceLongExpirationCacheTimeMinutes()
        : Settings::SocialPlayerServiceShortExpirationCacheTimeMinutes();
    // Set only when the entry is created. A later query with the same key but another expiration
    // type uses the entry with these minutes.
    cache.ExpiredCacheTimeSpan = TimeSpan::FromMinutes(minutes);
    if (_flushNewCaches) cache.Reset();
    // The pointer is valid until ClearCaches empties the map, so it shouldn't be kept across
    // callbacks.
    return &cache;
}

void SocialPlayerService::SetDirty(const FriendsQuery& query) {
    // Creates the entry if there is none yet, so that an answer from an earlier session on disk is
    // marked too.
    if (auto* cache = GetOrCreateCache(query)) cache->SetDirty();
}

bool SocialPlayerService::HasCache(const FriendsQuery& query) const {
    return _caches.contains(KeyOf(*query.Request));
}

// ---- Queries ----

void SocialPlayerService::Get(const FriendsQuery& query, Answer<Friends> callback) {
    auto* cache = GetOrCreateCache(query);
    // On a hit the callback runs before Get returns, so callers must have their own state ready
    // before the call.
    if (auto cachedAnswer = cache ? cache->Get() : nullptr) {
        _reengagedFriend = cachedAnswer->ReengagedFriend;
        return callback(PageOf(*cachedAnswer, HarbixDataState::SUCCESS_CACHE));
    }
    auto sameQuery = std::ranges::find(
        _pendingQueries, KeyOf(*query.Request), [](auto& pending) { return KeyOf(*pending->query.Request); });
    // This also joins queries that are already sent, since they stay in the list until they are
    // answered or cancelled.
    if (sameQuery != _pendingQueries.end()) return (*sameQuery)->callbacks.push_back(std::move(callback));

    auto pending = _pendingQueries.emplace_back(Make<PendingQuery>());
    pending->query.ExpirationCacheType = query.ExpirationCacheType;
    // The copy keeps the change of the locale below, and later changes by the caller, from
    // affecting each other's request.
    pending->query.Request = DeepCopy(query.Request);
    pending->query.Request->Locale = GameLocale::Unknown;
    pending->callbacks.push_back(std::move(callback));
    _routines.Start(SendPendingAtEndOfFrame());  // the first of these routines sends all pending queries
}

Routine SocialPlayerService::SendPendingAtEndOfFrame() {
    // Waiting lets the queries of several screens in one frame share a single request.
    co_await EndOfFrame();
    Batch batch;
    auto request = Make<FriendsModuleMultiRequest>();
    for (auto& pending : _pendingQueries) {
        // Marks the query as sent and skips it if an earlier batch has taken it. It must stay in
        // _pendingQueries, where Get and OnBatchAnswered look for it.
        if (std::exchange(pending->isSent, true)) continue;
        batch.push_back(pending);
        request->Requests.push_back(pending->query.Request);
    }
    // Each new query starts a routine, so the later ones of a frame usually find nothing left to
    // send.
    if (batch.empty()) co_return;
    Log::Info("Sending pending friend query requests", {{"request_count", int(batch.size())}});
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListFriendsBatch(request).At(NetworkRequestPriority::Alone),
        [self = Weak(this), batch](const auto& answer) {
            if (self) self->OnBatchAnswered(batch, answer);
        });
}

void SocialPlayerService::OnBatchAnswered(
    const Batch& batch, const Ref<ResponseOf<FriendsModuleMultiResponse>>& answer) {
    // If the whole batch fails, the list is empty, and the loop completes each query that is still
    // waiting with the error.
    const auto answers = answer->IsSuccess && answer->Data ? answer->Data->Responses
                                                           : std::vector<Ref<FriendsModuleResponse>>();
    for (auto& pending : batch) {
        // ClearCaches has already called back for a query that is no longer in the list. Going on
        // would call back twice and put an outdated answer into the new cache. The check is made
        // for each query in turn, because a callback from this loop can clear the caches as well.
        const bool isCancelled = std::ranges::count(_pendingQueries, pending) == 0;
        if (isCancelled) continue;
        const auto response = FindAnswer(answers, *pending->query.Request);
        if (!response) {
            Log()
                .WithDimension("error", HarbixResponse<>(answer).ToString())
                .Warn("A friends query has got no answer");
            CompleteQuery(pending, Failure(answer->Error));
            continue;
        }
        if (response->IsSuccess) {
            _reengagedFriend = response->ReengagedFriend;
            // Stored before the callbacks run, so that a callback with the same query can be
            // served from the cache. The key is that of the query, even if the answer has another
            // order.
            if (auto* cache = GetOrCreateCache(pending->query)) cache->Set(response);
        }
        CompleteQuery(pending, PageOf(*response, HarbixDataState::SUCCESS));
    }
}

void SocialPlayerService::CompleteQuery(Ref<PendingQuery> pending, const Friends& answer) {
    // Removed first, because a callback may ask the same query again. Get would otherwise add to
    // the vector of callbacks that the loop is running over. The parameter is a Ref by value,
    // which keeps the query alive after the removal.
    std::erase(_pendingQueries, pending);
    for (auto& callback : pending->callbacks) callback(answer);
}

void SocialPlayerService::SearchFriendsWithNoCache(
    Ref<FriendsModuleRequest> request, Answer<Friends> callback) {
    auto& r = *request;
    Log::Info("Social Request",
        {{"request",
            Concat('[', int(r.Filter), "][", r.Take, "][", int(r.Traits), "][", EnumName(r.Locale), "][",
                EnumName(r.Order), "][", r.Search, "][", r.Skip, ']')}});
    // The request goes out at once and unchanged, with its locale. The answer needs nothing from
    // the service, so the callback is called even if the service is gone by then.
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListFriends(request), [callback = std::move(callback)](const auto& answer) {
            if (answer->IsSuccess && answer->Data) {
                callback(PageOf(*answer->Data, HarbixDataState::SUCCESS));
            } else {
                callback(Failure(answer->Error));
            }
        });
}

// Only reports the result. The caches are cleared by the handler for FacebookDetachedEvent in
// Init.
void SocialPlayerService::Disconnect(Answer<bool> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(Api::DisconnectFacebook(),
        [callback = std::move(callback)](const Ref<Response>& answer) { callback(answer->IsSuccess); });
}

// ---- Suggestions ----

void SocialPlayerService::UpdateSuggestedOnlinePlayers(Answer<> callback) {
    using enum FriendFilters;
    using enum ExpirationCacheType;
    Service<ILexaroExpressService> express;
    // The position of a query is also its group in _suggested and its rank, because
    // GetSuggestedOnlinePlayers takes the groups in this order. There must be at least as many
    // queries here as groups.
    const FriendsQuery queries[] = {
        {FriendSortOrder::WEIGHTED_SORT, MaxSuggestions, AllFriends,
            FriendTraits::ACTIVE_ONLY | FriendTraits::ACTIVE_GAMES_LIMIT, LONG_EXPIRATION},
        CarouselQuery(),
        {FriendSortOrder::DEFAULT, MaxSuggestions, RECOMMENDED | RECENT_OPPONENTS,
            express->ModifyTraits(FriendTraits::ONLINE), SHORT_EXPIRATION},
    };
    ParallelActionTask requests;
    for (size_t i = 0; i < _suggested.size(); ++i) {
        Get(queries[i], [self = Weak(this), i, done = requests.Add()](const Friends& answer) {
            // A failed query leaves its group as it was. done() is called in any case, so that one
            // failure doesn't hold up the final callback.
            if (self && answer.IsSuccess()) self->_suggested[i] = answer.Data.Items;
            done();
        });
    }
    requests.Then([callback = std::move(callback)] { callback(); });
}

std::vector<Ref<FriendsModuleUser>> SocialPlayerService::GetSuggestedOnlinePlayers() const {
    using enum GameStatus;
    std::set<int> excludedIds;  // opponents in running games, and players who are suggested already
    for (auto& game : Service<IGameDataService>()->Games()) {
        const auto status = game->Status;
        const bool isRunning = status == Requested || status == Playing || status == Searching;
        if (!isRunning) continue;
        for (auto& player : game->Players) excludedIds.insert(player->UserId);
    }
    Service<IBotService> bots;
    std::vector<Ref<FriendsModuleUser>> suggested;
    for (auto& group : _suggested) {
        for (auto& candidate : group) {
            const int userId = candidate->User->UserId;
            // The three queries can bring up to 20 + 13 + 20 = 53 candidates, of which at most 20
            // are taken, the first groups first.
            if (suggested.size() >= MaxSuggestions || bots->IsPracticeBot(userId)) continue;
            // The insertion fails for players in a running game as well as for those suggested
            // before. A player in the first and third group thus appears once, at the place from
            // the first.
            const bool isNew = excludedIds.insert(userId).second;
            if (isNew) suggested.push_back(candidate);
        }
    }
    return suggested;
}

}
