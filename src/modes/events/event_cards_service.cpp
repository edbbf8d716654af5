// Builds the list of cards for the home lobby's carousel, and updates it when the offer of a feature changes.
#include "base/json.h"
#include "base/strings.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"
#include "modes/api/adventures_service.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/express_service.h"
#include "modes/api/gauntlet_service.h"
#include "modes/api/leagues_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/masters_service.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/showdown_event_card.h"
#include "modes/api/showdown_service.h"
#include "modes/api/streamline_service.h"
#include "modes/api/triggers.h"
#include "modes/events/event_cards.h"
#include "modes/events/events_lobby_service.h"
#include "modes/events/register.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/game_day.h"
#include "platform/games/api/game_events.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "social/api/contacts.h"
#include "social/api/rewarded_invites_service.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

using enum EventCardBase::ViewTemplate;
using Sort = EventCardSortConfig;

const RecordType Sort::record = RecordType::Of<Sort>("EventCardSortConfig",
    {RECORD_FIELDS(Sort, RECOMMENDED = 1, MATCH_OF_THE_DAY = 2, ARENAS = 3, RECOMMENDED_COUNT = 4,
        MATCH_ME = 5, INVITE_SHARE = 6, CHALLENGE = 7, ADDRESS_BOOK = 8, LEXARO_MASTER = 9, GAUNTLET = 10,
        SHOWDOWN_EVENT = 11, ADVENTURES = 12, MULTIPLAYER = 13, REENGAGED = 14, MATCH_ME_LIVE = 15,
        LIVEPVP_ONLINE_NOW = 16)});
static const ComponentKind<Sort> orderKind{DynamicComponentType::EVENTCARD_CONFIG};

// Fields that aren't set here keep 0, which doesn't hide a card: AddCard drops only negative
// numbers. In streamline mode RECOMMENDED_COUNT also stays 0, so RequestOpponents sends no query.
Ref<Sort> Sort::Default(bool isStreamline) {
    auto sort = Make<Sort>();
    sort->CHALLENGE = 1;
    sort->MATCH_OF_THE_DAY = 5;
    sort->ARENAS = 30;
    sort->REENGAGED = 100;
    sort->INVITE_SHARE = 125;
    sort->SHOWDOWN_EVENT = 130;
    if (isStreamline) return sort;
    sort->MATCH_ME = 8;
    sort->RECOMMENDED = 12;
    sort->RECOMMENDED_COUNT = 13;
    sort->ADDRESS_BOOK = 126;
    sort->GAUNTLET = 128;
    sort->LEXARO_MASTER = 129;
    return sort;
}

// ---- The cards ----

QuestEventCard::QuestEventCard(const Ref<QuestModel>& quest, int sort)
    : EventCardOf(quest, quest->Id, QUEST, sort) {
    ListenTo(*quest);
}

static GameType GameTypeOf(LexaroArenaModel::ArenaTypes type) {
    using enum LexaroArenaModel::ArenaTypes;
    switch (type) {
        case LEXARO: return GameType::LEXARO;
        case RARADID: return GameType::RARADID;
        case DAROREDI: return GameType::WORD_FIND;
        default: return GameType::UNDEFINED;
    }
}

ArenaEventCard::ArenaEventCard(const Ref<LexaroArenaModel>& room, int sort)
    : EventCardOf(room, Concat(room->TierId), ARENA, sort, GameTypeOf(room->GameType)) {}

// Compares the other arena with this one, in that order, so the later end wins. If this arena ends
// at 200 and the other at 100, 100 <=> 200 gives -1 and this one comes first. AddEvents gives all
// arena cards the same sort number, so their own order doesn't conflict with their place among
// other kinds. Ties and other kinds of cards are left to the base class.
int ArenaEventCard::CompareTo(const EventCardBase& other) const {
    auto expireSort = [](const LexaroArenaModel& room) {
        return room.ExpiresOn ? room.ExpiresOn->Ticks() : room.Priority;
    };
    auto* arena = dynamic_cast<const ArenaEventCard*>(&other);
    const int order = arena ? Sign(expireSort(*arena->Subject) <=> expireSort(*Subject)) : 0;
    return order ? order : EventCardBase::CompareTo(other);
}

std::vector<Ref<FriendsModuleUser>> SpreadByReason(std::vector<Ref<FriendsModuleUser>> users) {
    // Takes the most frequent reasons first, and avoids the same reason twice in a row.
    std::map<MatchReason, int> remaining;  // the number of remaining users with each reason
    int minCount = 0;  // the next user's reason must have at least so many
    // Counts the users with each reason. Afterwards minCount is the highest of these counts.
    for (auto& user : users) {
        const int count = ++remaining[user->Reason];
        minCount = std::max(minCount, count);
    }

    std::vector<Ref<FriendsModuleUser>> spread;
    for (MatchReason previous{}; !users.empty();) {
        auto next = std::ranges::find_if(users,
            [&](auto& user) { return user->Reason != previous && remaining[user->Reason] >= minCount; });
        // Nobody with another reason is frequent enough, so the limit goes down by one. For the
        // reasons A A A B C, where A isn't the enum's zero value, the limit starts at 3 and takes
        // an A, then falls to 1 and takes B, which leads to A B A C A. Each pass either lowers the
        // limit or removes a user, so the loop ends.
        if (next == users.end() && minCount > 1) {
            --minCount;
            continue;
        }
        if (next == users.end()) next = users.begin();  // only the previous reason is left
        previous = (*next)->Reason;
        --remaining[previous];
        // Has to be copied before erase, which invalidates the iterator.
        spread.push_back(*next);
        users.erase(next);
    }
    return spread;
}

namespace {

// ---- The order of the cards ----

// The server sends the order. Until it answers, the last order that it sent is used, or else a default.
class EventCardSorting {
public:
    // Without a chosen order, each call makes a new default, so the result follows the current
    // streamline mode.
    Ref<Sort> Current() const {
        return _chosenOrder ? _chosenOrder
                            : Sort::Default(Service<IStreamlineGameModeService>()->IsGameStreamlineMode());
    }

    // Loads the kept order first, so that it remains in use if no server order is eligible. The
    // last call covers configs that are already there. It raises no event, because
    // EventCardsService refreshes itself after this.
    void Init() {
        const Text savedOrder = PlayerPrefsProxy::GetString(CACHEKEY);
        try {
            // If parsing throws, nothing is assigned, and Current falls back to the default.
            _chosenOrder = savedOrder.Empty() ? nullptr : FromJson<Sort>(savedOrder.View());
        } catch (const FormatError& failure) {
            Log::Warn("The kept order of event cards can't be read", {{"error", failure.what()}});
        }
        _configConnection = _configs->OnUpdate.Connect([this] {
            ApplyServerOrder();
            EventCardSortEvent::Raise();
        });
        ApplyServerOrder();
    }

private:
    static constexpr const char* CACHEKEY = "EventCardSortService";

    void ApplyServerOrder() {
        const auto eligible = _configs->GetAll(orderKind, /*onlyActive=*/true);
        // Keeps the order that is in use. The return also protects the line below, as max_element
        // gives the end iterator for an empty range, which must not be dereferenced.
        if (eligible.empty()) return Log::Info("No eligible event cards config received");
        // If several configs share the highest priority, the first of them is chosen.
        _chosenOrder =
            *std::ranges::max_element(eligible, {}, [](auto& config) { return config->Rule->Priority(); });
        Log::Info("Selected Card Config", {{"selected_card_config", _chosenOrder->FeatureId}});
        PlayerPrefsProxy::PutString(CACHEKEY, ToJson(*_chosenOrder));
    }

    Ref<Sort> _chosenOrder;
    Service<IDynamicConfigService> _configs;
    Connection _configConnection;
};

// ---- The list ----

// The server chooses the opponents. The other cards don't wait for its answer.
struct CardsOfPlayer {
    EventCards _cache;
    std::vector<Ref<FriendsModuleUser>> _opponents;
    // True from the start of a query until its answer, so that at most one is under way.
    bool _isRequestingOpponents = false;
    TickerTimeout _rebuildTimer, _nextDayTimer;
};

class EventCardsService final : public BaseService,
                                OfPlayer<CardsOfPlayer>,
                                public IEventCardService,
                                public Tracked {
public:
    // Refers to the live list, which Rebuild clears and fills again. After EventCardEvent, a
    // reader has to look at it anew and can't rely on old iterators.
    const EventCards& Cache() const override { return _cache; }
    void Refresh() override;

private:
    void Init() override;
    // Calls `handler` after each of these events.
    template <class... Events>
    void On(void (EventCardsService::*handler)()) {
        ((_connections += DomainEvents::RegisterDomainEventHandler<Events>(
              [this, handler](auto&) { (this->*handler)(); })),
            ...);
    }
    void ScheduleRebuild();
    void Rebuild();
    void RequestOpponents();
    void ScheduleNextDay();

    void AddEvents(const Sort& sort);
    void AddLobbyEvent(LobbyEventId id, const char* cardId, GameMode mode, EventCardBase::ViewTemplate view,
        int sort, Action<> open);
    void AddOpponents(const Sort& sort, GameMode mode);
    void AddRecommended(const FriendsModuleUser& user, int sort, GameMode mode);
    void AddWaysToPlay(const Sort& sort, GameMode mode);
    // Accepts null, so callers can pass on a card that a feature may not have. A sort number of 0
    // still shows the card.
    void AddCard(const Ref<EventCardBase>& card) {
        if (card && card->SortIndex >= 0) _cache.push_back(card);
    }

    EventCardSorting _sorting;
};

void EventCardsService::Init() {
    _sorting.Init();
    // These events change only what Rebuild reads from the services, so the known opponents are
    // kept and no query is sent.
    On<FeatureLockEvent, FeatureAvailabilityStatusChangedEvent, LobbyEventChangedEvent,
        LexaroArenaUpdateEvent, RoomExpiredEvent, QuestEvent, LexaroMastersEvent, LeagueStatusUpdatedEvent,
        MultiplayerFeatureStateChangeEvent, LivePVPOnOnlineUsersUpdatedEvent, RewardedInvitesEvent>(
        &EventCardsService::ScheduleRebuild);
    // These can change which opponents are wanted, so they also lead to a new query.
    On<EventCardSortEvent, SocialPlayerCacheClearedEvent, ClearSocialPlayerCacheEvent,
        DefaultGameModeChangedEvent>(&EventCardsService::Refresh);
    _connections += DomainEvents::RegisterDomainEventHandler<GameCreateEvent>([this](auto& created) {
        if (!created.Request || created.Request->StartContext != StartContext::MatchOfTheDay) return;
        // Once a match of the day is created, its opponent is removed here, so the card disappears
        // without waiting for another answer.
        std::erase_if(_opponents, [](auto& user) { return user->Source == FriendSource::MATCH_OF_THE_DAY; });
        ScheduleRebuild();
    });
    Refresh();
}

// The list is rebuilt without waiting for the opponents, and once more when they arrive. Until
// then, the previous opponents are shown.
void EventCardsService::Refresh() {
    if (!IsInitialized()) return;
    ScheduleNextDay();
    RequestOpponents();
    ScheduleRebuild();
}

void EventCardsService::RequestOpponents() {
    const auto sort = _sorting.Current();
    // Comes before the flag is set, because without a query no answer would clear it again. The
    // match of the day is dropped too, as it comes with the same answer.
    if (sort->RECOMMENDED_COUNT <= 0) return _opponents.clear();
    if (std::exchange(_isRequestingOpponents, true)) return;
    const auto matchOfTheDay =
        sort->MATCH_OF_THE_DAY >= 0 ? FriendFilters::MATCH_OF_THEDAY : FriendFilters::NONE;
    const auto filter = AllFriends | FriendFilters::RECOMMENDED | matchOfTheDay;
    const auto traits = Service<ILexaroExpressService>()->ModifyTraits(
        FriendTraits::ACTIVE_ONLY | FriendTraits::ACTIVE_GAMES_LIMIT);
    const FriendsQuery query(FriendSortOrder::CAROUSEL, sort->RECOMMENDED_COUNT, filter, traits,
        ExpirationCacheType::LONG_EXPIRATION);
    Service<ISocialPlayerService>()->Get(
        query, [self = Weak(this)](const ISocialPlayerService::Friends& answer) {
            if (!self) return;
            // Cleared before the check for success, so that a failed query doesn't block later
            // ones.
            self->_isRequestingOpponents = false;
            if (!answer.IsSuccess()) return;  // the previous opponents stay
            self->_opponents = answer.Data.Items;
            self->ScheduleRebuild();
        });
}

// Each day has another match of the day. One minute after midnight, everything that shows the match asks for
// the new one. The minute makes up for a device whose clock is ahead.
void EventCardsService::ScheduleNextDay() {
    const DateTime now = Clock::Instance()->ServerTime();
    // The subtracted minute matters just after midnight. At 00:00:30 it gives 23:59:30 of the day
    // before, so the next day is today and the timer runs for 30 seconds, until 00:01. At 00:01
    // itself the result is tomorrow, so the timer doesn't fire again at once. Its event leads to
    // Refresh, which sets the timer for the following day.
    const DateTime nextDay = StartOfDay(DayNumber(now.AddMinutes(-1)) + 1).AddMinutes(1);
    _nextDayTimer =
        TickerTimeout((nextDay - now).TotalSeconds(), [] { ClearSocialPlayerCacheEvent::Raise(); });
}

// Waits for the next frame, so that several changes in one frame lead to one new list.
void EventCardsService::ScheduleRebuild() {
    if (!_rebuildTimer) _rebuildTimer = TickerTimeout(0, [this] { Rebuild(); });
}

void EventCardsService::Rebuild() {
    const auto sort = _sorting.Current();
    const GameMode mode = Service<ILexaroExpressService>()->DefaultGameMode();
    _cache.clear();
    AddEvents(*sort);
    AddOpponents(*sort, mode);
    AddWaysToPlay(*sort, mode);
    // The sort is stable, so cards that compare as equal stay in the order in which the three
    // calls above added them. The event comes last, when the list is complete.
    std::ranges::stable_sort(_cache, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
    EventCardEvent::Raise();
}

void EventCardsService::AddEvents(const Sort& sort) {
    for (auto& room : Service<ILexaroArenaService>()->GetRooms()) {
        // Brings the room to the server's time before its state is read, since an arena may have
        // ended in the meantime.
        room->Update(Clock::Instance()->ServerTime());
        if (room->GameState == LexaroArenaModel::ArenaGameStates::ACTIVE) {
            AddCard(Make<ArenaEventCard>(room, sort.ARENAS));
        }
    }
    for (auto& quest : Service<IQuestService>()->GetQuests()) {
        if (!quest->HasExpired()) AddCard(Make<QuestEventCard>(quest, sort.CHALLENGE));
    }
    for (auto& promo :
        Service<IDynamicEventPromoService>()->GetEventPromos(Triggers::EventPromoLobbyCarousel)) {
        // Goes past AddCard, so a negative priority doesn't hide a promo.
        _cache.push_back(Make<DynamicEventCard>(
            promo, Concat("FEATURE:", promo->FeatureId), DYNAMIC_CONTENT, promo->Priority));
    }
    AddLobbyEvent(LobbyEventId::PuzzlePath, "Gauntlet", GameMode::GAUNTLET, GAUNTLET, sort.GAUNTLET,
        [] { Service<IGauntletService>()->OpenLobby(/*fromCarousel=*/true); });
    AddLobbyEvent(LobbyEventId::Adventures, "Adventures", GameMode::ADVENTURE, ADVENTURES, sort.ADVENTURES,
        [] { Service<IAdventuresService>()->OpenLobby(AdventuresEntrance::Carousel); });
    AddLobbyEvent(
        LobbyEventId::Masters, "LexaroMaster", GameMode::UNKNOWN, LEXARO_MASTERS, sort.LEXARO_MASTER, [] {
            Service<ILexaroMastersService>()->ReportInteraction(MastersInteraction::CAROUSEL_CARD);
            Service<ILexaroMastersService>()->OpenMastersPopup();
        });
    // The service can still return null for the card, which AddCard skips.
    if (Service<IShowdownService> showdown; showdown->IsEventActive() && !showdown->IsLocked()) {
        AddCard(showdown->GetEventCardModel(sort.SHOWDOWN_EVENT));
    }
}

void EventCardsService::AddLobbyEvent(LobbyEventId id, const char* cardId, GameMode mode,
    EventCardBase::ViewTemplate view, int sort, Action<> open) {
    // An event that isn't active gives null and therefore no card. The card keeps a reference to
    // the event, which has to outlive it.
    auto* event = Service<EventsLobbyService>()->FindActive(id);
    if (event) {
        AddCard(Make<LobbyEventCard>(*event, cardId, mode, GameType::LEXARO, view, sort, std::move(open)));
    }
}

void EventCardsService::AddOpponents(const Sort& sort, GameMode mode) {
    // Works on a copy, so that the users removed below are still in _opponents for the next
    // Rebuild.
    auto opponents = _opponents;
    // Everything below dereferences User, so entries without one have to go first.
    std::erase_if(opponents, [](auto& user) { return !user->User; });
    // Iterates over a copy, because the loop removes users from `opponents`.
    for (auto& user : std::vector(opponents)) {
        if (user->Source != FriendSource::MATCH_OF_THE_DAY) continue;
        // If the list holds user 7 as the match of the day, user 7 again as a recommended player
        // and user 9, this makes a card for 7, and only 9 is left to recommend.
        auto card = Make<MatchEventCard>(Concat(user->User->UserId), MOTD, sort.MATCH_OF_THE_DAY,
            Make<LexaroPlayerModel>(*user->User),
            StartMatchData{.MatchReason = MatchReason::MATCH_OF_THE_DAY,
                .StartContext = StartContext::MatchOfTheDay,
                .GameMode = mode});
        card->Rewards = HarbixRewardModel::CreateRewards(user->Rewards);
        AddCard(card);
        // The opponent of the day isn't also shown as a recommended one.
        std::erase_if(opponents, [&](auto& other) { return other->User->UserId == user->User->UserId; });
    }
    for (auto& user : SpreadByReason(opponents)) AddRecommended(*user, sort.RECOMMENDED, mode);

    if (auto reengagedFriend = Service<ISocialPlayerService>()->ReengagedFriend();
        reengagedFriend && reengagedFriend->User) {
        // Uses its own funnel name, so the default from the constructor of MatchEventCard doesn't
        // apply. The game mode is fixed too, unlike that of the recommended matches.
        AddCard(Make<MatchEventCard>("Reengaged", REENGAGED, sort.REENGAGED,
            Make<LexaroPlayerModel>(*reengagedFriend->User),
            StartMatchData{.MatchReason = MatchReason::REENGAGED,
                .MatchReasonRefValue = "carousel_card",
                .StartContext = StartContext::PlayAFriend,
                .GameMode = GameMode::MODERN,
                .GameCreationFunnel = "HomeLobbyCarousel_ReactivatedFriend"}));
    }
    if (const auto onlineUsers = Service<ILivePVPService>()->OnlineUsers(); !onlineUsers.empty()) {
        // Only the first of the online users gets a card.
        AddCard(Make<MatchEventCard>(Concat(sort.LIVEPVP_ONLINE_NOW), LIVEPVP_ONLINE_NOW,
            sort.LIVEPVP_ONLINE_NOW, Service<ILexaroPlayerService>()->GetPlayer(onlineUsers[0]),
            StartMatchData{.MatchReason = MatchReason::LIVEPVP_ONLINE_NOW,
                .StartContext = StartContext::LiveOnlineNow,
                .GameMode = GameMode::MODERN}));
    }
}

void EventCardsService::AddRecommended(const FriendsModuleUser& user, int sort, GameMode mode) {
    // For a friend of a friend, this is the id of the mutual friend, whose name is loaded below.
    const Text info = user.ReasonSupportInfo.Null() ? nullptr : Text(Trim(user.ReasonSupportInfo.View()));
    auto card = Make<MatchEventCard>(Concat(user.User->UserId), RECOMMENDED, sort,
        Make<LexaroPlayerModel>(*user.User),
        StartMatchData{.MatchReason = user.Reason,
            .MatchReasonRefValue = info,
            .StartContext = StartContext::Recommended,
            .GameMode = mode});
    // Recommended cards share one sort number, so this one records the order from SpreadByReason.
    // If the list already has 5 cards, the first recommended one gets 5 and the next gets 6.
    card->SecondarySortIndex = int(_cache.size());
    // Shows a default name until the mutual friend is loaded, because info is only an id here.
    card->MatchReasonSupportInfo =
        user.Reason == MatchReason::FRIEND_OF_FRIEND ? LexaroPlayerModel::DEFAULT_DISPLAY_NAME : info;
    AddCard(card);

    const auto mutualFriend =
        user.Reason == MatchReason::FRIEND_OF_FRIEND ? ParseNumber<int>(info) : std::nullopt;
    // Other reasons, and an id that isn't a number, need no name to be loaded.
    if (!mutualFriend) return;
    // Holds the card weakly, because a Rebuild may have replaced it before the player arrives. A
    // card that still exists gets the name and reports the change.
    Service<ILexaroPlayerService>()->GetPlayer(
        *mutualFriend, [card = Weak<MatchEventCard>(card)](const Ref<LexaroPlayerModel>& player) {
            if (!card || !player) return;
            card->MatchReasonSupportInfo = player->DisplayName();
            card->RaiseChange();
        });
}

void EventCardsService::AddWaysToPlay(const Sort& sort, GameMode mode) {
    // The null player stands for a random opponent, and the match uses the default game mode.
    AddCard(Make<MatchEventCard>(Concat(sort.MATCH_ME), MATCH_ME_CARD, sort.MATCH_ME, nullptr,
        StartMatchData{.StartContext = StartContext::Random, .GameMode = mode}));
    if (Service<ILivePVPService>()->IsFeatureAndMatchMeAvailable()) {
        AddCard(Make<MatchEventCard>(Concat(sort.MATCH_ME_LIVE), MATCH_ME_LIVE, sort.MATCH_ME_LIVE, nullptr,
            StartMatchData{.MatchReason = MatchReason::MATCH_ME_LIVE,
                .StartContext = StartContext::LiveMatchMe,
                .GameMode = GameMode::MODERN}));
    }
    if (Service<IMultiplayerService>()->IsMultiplayerVisible()) {
        AddCard(Make<EventCardBase>(
            "LexaroMultiplayer", GameMode::MODERN, GameType::LEXARO, sort.MULTIPLAYER, MULTIPLAYER));
    }
    // Without a current milestone there is no invite card, even if the model exists.
    if (const auto invites = Service<IRewardedInvitesService>()->Model();
        invites && invites->CurrentMilestone) {
        AddCard(Make<InviteEventCard>(invites, "RewardedInvite", REWARDED_INVITE, sort.INVITE_SHARE));
    }
    if (Service<IAddressBookService>()->IsEnabled()) {
        AddCard(Make<EventCardBase>(
            "AddressBook", GameMode::MODERN, GameType::UNDEFINED, sort.ADDRESS_BOOK, ADDRESS_BOOK));
    }
}

}

// The service class is local to this source, so the rest of the program reaches it through
// IEventCardService.
void RegisterEventCardServices() {
    CommonServiceFactory::Register<IEventCardService, EventCardsService>();
}

}
