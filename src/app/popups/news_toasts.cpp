/*
 * Turns events from the server and from navigation into toasts and passes them to the toast
 * service. The constructor connects the handlers. Events about arenas, posted moves and the match
 * of the day lead to a toast directly, whereas news about games only plans a single timer anew,
 * which shows a clock warning when it fires. Conditions that can change before a toast is shown
 * are stored in its TestValid, so they are judged again later. RefId ties a toast to its match or
 * room, so that older toasts about the same match can be dismissed.
 */
#include "app/popups/news_toasts.h"

#include "app/lobby/api/enums/lobby.h"
#include "app/lobby/deep_links.h"
#include "app/popups/api/toasts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/player_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/limit_parcels.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/inbox_service.h"
#include "social/api/records/invites.h"

namespace Lexaro {

namespace {

struct DynamicToastConfig : DynamicConfigModel {
    Text Message, Title;  // keys of texts, or the texts themselves
    int Priority = 0;
    ::Lexaro::ToastType ToastType{};
    ToastUITheme Theme{};
    Text DeepLink;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(DynamicToastConfig, Message = 1, Title = 2, Priority = 3, ToastType = 4, Theme = 5, DeepLink = 6);
const ComponentKind<DynamicToastConfig> toastKind{DynamicComponentType::DYNAMIC_TOAST};

// Two of these are equal only if they also come from the same feature, so toasts of two rules stay
// distinct even when the base class finds them alike.
class DynamicToastModel final : public LexaroToastModel {
public:
    int FeatureId = 0;

    bool Equals(const ToastModel& other) const override {
        // The cast gives null for a toast of another class, which makes the two unequal.
        auto* toast = dynamic_cast<const DynamicToastModel*>(&other);
        return toast && LexaroToastModel::Equals(other) && FeatureId == toast->FeatureId;
    }
};

// How toasts present the rooms of one arena.
struct RoomNews {
    // OnRoomOver finds its row by this field, because its event carries a game type. The other
    // handlers know a room and search by the next field.
    GameType game;
    LexaroArenaModel::ArenaTypes room;
    ToastUITheme theme;
    ToastMessage reward;
    std::vector<NavigationViews> rounds;  // where a round is played; the player sees the new rank there
};

// The first row that fits, or the first of all if none does.
const RoomNews& FindRoomNews(auto fits) {
    using enum ToastMessage;
    using enum NavigationViews;
    using Rooms = LexaroArenaModel::ArenaTypes;
    // Static, so that the returned reference outlives the call. The function is a template, and
    // each predicate type therefore has its own copy of the table: compare the contents of rows,
    // not their addresses.
    static const RoomNews arenaNews[] = {
        {GameType::LEXARO, Rooms::LEXARO, ToastUITheme::LEXARO_RUSH, ARENA_RUSH_REWARD,
            {GAME_ARENA_LEXARO, GAME_GAUNTLET}},
        {GameType::RARADID, Rooms::RARADID, ToastUITheme::RARADID, ARENA_RARADID_REWARD,
            {GAME_ARENA_RARADID}},
        {GameType::WORD_FIND, Rooms::DAROREDI, ToastUITheme::WORD_FIND, ARENA_VADIRIVE_REWARD,
            {GAME_ARENA_DAROREDI}},
    };
    // The result may be a row that doesn't fit. A caller for whom that matters has to check the
    // row itself, as OnRoomOver does.
    auto found = std::ranges::find_if(arenaNews, fits);
    return found == std::end(arenaNews) ? arenaNews[0] : *found;
}

void NavigateTo(NavigationViews view, const Text& id = "") {
    Service<INavigationService>()->Navigate(view, id);
}

// Fills in what the arena toasts have in common. RefId and ToastSelected are left to the caller,
// who may also replace the type, theme and priority, as OnOfflineMovesPosted does.
Ref<LexaroToastModel> MakeRoomToast(const RoomNews& room, ToastMessage message) {
    auto toast = Make<LexaroToastModel>();
    toast->ToastType = ToastType::Tournament;
    toast->Theme = room.theme;
    toast->ToastMessage = message;
    toast->Priority = ToastPriorities::TOURNAMENT_RESULTS;
    return toast;
}

// Event is one of the types for dynamic content, such as DynamicClickEvent. The feature's id also
// serves as the component's id.
template <class Event>
void RaiseToastEvent(int featureId) {
    Event event;
    event.FeatureId = event.ComponentId = featureId;
    event.ContentType = DynamicComponentType::DYNAMIC_TOAST;
    DomainEvents::Raise(event);
}

}

static void QueueLostMovesToast(const Text& gameId) {
    auto toast = Make<LexaroToastModel>();
    toast->ToastType = ToastType::Notification;
    toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
    toast->ToastMessage = ToastMessage::MOVES_LOST;
    toast->Priority = ToastPriorities::SYSTEM_MESSAGE;
    // Not just the game's id: entering the match may dismiss the toasts with that id, but not this one.
    toast->RefId = Concat("lost ", gameId);
    toast->WaitsForPlayer = true;
    Service<IToastService>()->QueueToast(toast);
}

NewsToasts::NewsToasts() {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroSitAndGoEndEvent>([this](auto& e) { OnRoomOver(e); });
    _connections += DomainEvents::RegisterDomainEventHandler<ArenaLostPlacementDomainEvent>(
        [this](auto& e) { OnLostPlacement(e.TierId); });
    _connections += DomainEvents::RegisterDomainEventHandler<GamePostedEvent>([this](auto& e) {
        // Lost moves are reported for any game, and this test comes first, so OnOfflineMovesPosted
        // isn't called for them. Other fates matter only if the game was played while
        // disconnected.
        if (e.Fate == MovesFate::LOST) {
            QueueLostMovesToast(e.GameId);
        } else if (e.DisconnectedGame) {
            OnOfflineMovesPosted(e);
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<MatchOfTheDayIncentivizedDomainEvent>([](auto&) {
        auto toast = Make<LexaroToastModel>();
        toast->ToastType = ToastType::Notification;
        toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
        toast->ToastMessage = ToastMessage::MATCH_OF_THE_DAY_REWARD_RECEIVED;
        toast->Priority = ToastPriorities::SYSTEM_MESSAGE;
        toast->ToastSelected = [] {
            // Comes before the link is followed, so that the inbox doesn't open with a cache from
            // before the reward.
            Service<IInboxService>()->MarkDirtyCache();
            Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::INBOX_LOBBY);
        };
        Service<IToastService>()->QueueToast(toast);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GameTriggerInvokedEvent>([this](auto& e) {
        constexpr double cooldownSeconds = 60;
        // Any lobby counts: the name of the view has to begin with ENTER, but LOBBY may stand
        // anywhere in it.
        const bool isArrival =
            e.Trigger.View().starts_with("ENTER") && e.Trigger.View().find("LOBBY") != std::string_view::npos;
        if (!isArrival) return;
        // An update of the configs also restarts this cooldown, though it isn't held back by it.
        // If the configs change at 10:00:00, an arrival at 10:00:40 queues nothing, and one at
        // 10:01:01 queues the toasts again.
        const bool isDue = !_ruleToastsQueuedAt ||
            (Clock::Instance()->ServerTime() - *_ruleToastsQueuedAt).TotalSeconds() > cooldownSeconds;
        if (isDue) QueueRuleToasts();
    });
    // Any news about games can start, end or move a turn, so the timer is planned anew. Passing
    // the present time leaves out the moments that are already over.
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>(
        [this](auto&) { ScheduleClockWarning(Clock::Instance()->ServerTime()); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameCacheUpdatedEvent>(
        [this](auto&) { ScheduleClockWarning(Clock::Instance()->ServerTime()); });
    _connections += Service<IDynamicConfigService>()->OnUpdate.Connect([this] { QueueRuleToasts(); });
}

// ---- Running clocks ----

bool IsOwnTurnElsewhere(const Text& gameId) {
    // An unknown match gives false, so a toast that is tested with this function also lapses when
    // its match is gone.
    const auto game = Service<IGameDataService>()->GetGameById(gameId);
    return game && !game->IsGameOver() && game->CurrentPlayerId == OwnUserId() &&
        Service<INavigationService>()->Current()->GameId() != gameId;
}

// Makes the toast for a match in which the player's clock is running, and passes it to `show`. Does nothing
// if the player is in that match.
static void WarnOfClock(const Text& gameId, Function<void(const Ref<PlayerToastModel>&)> show) {
    if (!IsOwnTurnElsewhere(gameId)) return;
    // Not null, since IsOwnTurnElsewhere has just found the game.
    const auto game = Service<IGameDataService>()->GetGameById(gameId);
    // Null for a match without such a clock, which passes the test below. An empty expiration,
    // however, compares as earlier than any time, so a clock without an end gives no toast.
    const auto clocks = GetParcel<BlitzTimerDataParcel>(game->Data);
    // The time may have run out while the computer was asleep.
    if (clocks && clocks->CurrentTurnExpiration < Clock::Instance()->ServerTime()) return;
    const auto opponent =
        std::ranges::find_if(game->Players, [](auto& player) { return player->UserId != OwnUserId(); });
    // Without an opponent there is nobody to name, so no toast is made.
    if (opponent == game->Players.end()) return;
    // The answer may come after this function has returned, so the callback holds its own copies
    // of the id and of `show`. The turn may be over by then, which is why TestValid asks again.
    Service<ILexaroPlayerService>()->GetPlayer(
        (*opponent)->UserId, [gameId, show = std::move(show)](const Ref<LexaroPlayerModel>& player) {
            auto toast = Make<PlayerToastModel>();
            toast->MessageParameters = player ? player->DisplayName() : "TOAST_SOMEBODY"_text.Localize();
            toast->RefPlayer = player;
            toast->RefId = gameId;
            toast->TestValid = [gameId] { return IsOwnTurnElsewhere(gameId); };
            toast->WaitsForPlayer = true;
            toast->ToastSelected = [gameId] {
                // Asked when the toast is tapped, because the player may have entered another
                // match since it was made.
                if (!IsLeavingCostly()) {
                    Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GAME, gameId);
                }
            };
            show(toast);
        });
}

static void ShowLastMinuteToast(const Text& gameId) {
    WarnOfClock(gameId, [](auto& toast) {
        toast->Message = "BLITZ_LAST_MINUTE"_text;
        // Not queued, because the queue may be paused while it is the player's turn in another match.
        Service<IToastService>()->ShowToast(toast);
    });
}

// Whether the player is in another match, and the last minute hasn't begun. The lobby has a sign of its own
// for running clocks.
static bool IsClockToastValid(const Text& gameId) {
    if (!IsOwnTurnElsewhere(gameId)) return false;
    const auto game = Service<IGameDataService>()->GetGameById(gameId);
    const auto clocks = GetParcel<BlitzTimerDataParcel>(game->Data);
    // The player isn't in the match with the running clock, as the first check has shown, so this
    // can only be a different match.
    const bool isInMatch = Service<INavigationService>()->Current()->Route == NavigationRoute::GAME;
    // If the turn ends at 12:10:00, the toast is valid until just before 12:09:00. From then on
    // the last-minute toast takes its place.
    return isInMatch && clocks && clocks->CurrentTurnExpiration &&
        Now().AddMinutes(1) < *clocks->CurrentTurnExpiration;
}

static void QueueClockToast(const Text& gameId) {
    WarnOfClock(gameId, [gameId](auto& toast) {
        // The opponent's name becomes the title. It is set as the default text because it is no
        // key to look up.
        toast->Title.DefaultValue = toast->MessageParameters;
        toast->Message = "TOURNAMENT_YOUR_TURN"_text;
        // Replaces the looser test from WarnOfClock, which would also let the toast appear in the
        // lobby.
        toast->TestValid = [gameId] { return IsClockToastValid(gameId); };
        // Has to come before the dismissal below, or an older toast would be removed for one that
        // can't be shown.
        if (!toast->IsToastValid()) return;
        Service<IToastService> toasts;
        // The queue would refuse this toast if it still had an older one about the same match.
        toasts->DismissToastsForRefId(gameId);
        toasts->QueueToast(toast);
    });
}

// Keeps at most one timer. Each call searches all of the player's running turns for the earliest
// moment later than `after`. When the timer fires, it passes on its own time as the new limit, so
// the warning it is about to show isn't planned a second time.
void NewsToasts::ScheduleClockWarning(DateTime after) {
    struct Warning {
        DateTime time;
        Text gameId;
        void (*show)(const Text& gameId);
    };
    // Done before the search, so that no old warning remains if nothing is left to plan.
    _clockWarning.Dispose();
    std::optional<Warning> next;
    auto plan = [&](const Warning& warning) {
        if (warning.time > after && (!next || warning.time < next->time)) next = warning;
    };
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (game->IsGameOver() || game->CurrentPlayerId != OwnUserId()) continue;
        const auto clocks = GetParcel<BlitzTimerDataParcel>(game->Data);
        if (!clocks || !clocks->CurrentTurnExpiration) continue;
        // A turn can begin with less than a minute left. The news about it takes a moment to arrive.
        const DateTime newsTime = game->LastTurnDate.value_or(DateTime()).AddSeconds(2);
        // If the turn ends at 12:10:00, this is normally 12:09:00. If that turn began only at
        // 12:09:30, it is 12:09:32, because 12:09:00 would already be over and the warning would
        // be skipped.
        const DateTime lastMinute = std::max(clocks->CurrentTurnExpiration->AddMinutes(-1), newsTime);
        plan({lastMinute, game->GameId, ShowLastMinuteToast});

        constexpr double secondsToComeBack = 30, longestMatch = 3600;
        const double secondsAtStart = clocks->UserTimeLeft.Get(OwnUserId());
        // The end of the turn minus the time left at its start gives the start, and the player
        // then has 30 seconds to come back. With 300 seconds left at the start and the end at
        // 12:10:00, the turn began at 12:05:00 and the reminder comes at 12:05:30.
        const DateTime reminder =
            clocks->CurrentTurnExpiration->AddSeconds(secondsToComeBack - secondsAtStart);
        // With only 80 seconds left at the start, the same turn would begin at 12:08:40 and its
        // reminder would fall at 12:09:10, after the last-minute warning, so it is dropped.
        // Matches with a limit of more than an hour get no reminder either.
        if (clocks->TimeLimitSeconds <= longestMatch && reminder < lastMinute) {
            plan({reminder, game->GameId, QueueClockToast});
        }
    }
    if (!next) return;
    const double seconds = (next->time - Clock::Instance()->ServerTime()).TotalSeconds();
    _clockWarning = TickerTimeout(seconds, [this, next = *next] {
        ScheduleClockWarning(next.time);
        next.show(next.gameId);
    });
}

// ---- Arenas ----

void NewsToasts::OnRoomOver(const LexaroSitAndGoEndEvent& event) {
    auto& room = FindRoomNews([&](auto& news) { return news.game == event.GameType; });
    // The search falls back on the first row, so without this check a game that isn't in the table
    // would be announced as a reward of the first arena.
    if (room.game != event.GameType) return;
    auto toast = MakeRoomToast(room, room.reward);
    // May be null. The toast is then still queued, with the usual text for its game.
    auto arena = Service<ILexaroArenaService>()->GetRoomByID(event.RoomId);
    // This arena plays the game of another one, but has a name of its own.
    if (arena && arena->IsVureDuvid()) {
        toast->ToastMessage = ToastMessage::CUSTOM;
        toast->Title = {arena->Name, arena->Name};
        // The text stays that of the game's reward and only the title changes. For the first row
        // of the table the key is TOAST_TEXT:ARENA_RUSH_REWARD.
        toast->Message = {Concat("TOAST_TEXT:", EnumName(room.reward)), ""};
    }
    toast->RefId = event.RoomId;
    toast->ToastSelected = [] { NavigateTo(NavigationViews::POPUP_INBOX); };
    Service<IToastService>()->QueueToast(toast);
}

void NewsToasts::OnLostPlacement(int tierId) {
    auto rooms = Service<ILexaroArenaService>()->GetRooms();
    auto found = std::ranges::find_if(rooms, [&](auto& room) { return room->TierId == tierId; });
    if (found == rooms.end()) return;
    auto& arena = **found;
    auto& news = FindRoomNews([&](auto& row) { return row.room == arena.GameType; });
    if (std::ranges::count(news.rounds, Service<INavigationService>()->Current()->View)) return;
    auto toast = MakeRoomToast(news, ToastMessage::ARENA_LOST_TOP_PLACEMENT);
    toast->MessageParameters = LocalizableString{arena.Name, arena.Name}.Localize();
    toast->RefId = arena.RoomId;
    // The lobby is opened with the arena's id, not with the room's id that RefId holds. It is
    // copied, since `arena` is gone when the toast is tapped.
    toast->ToastSelected = [id = arena.Id] { NavigateTo(NavigationViews::LOBBY_ARENA, id); };
    Service<IToastService>()->QueueToast(toast);
}

// The server has received moves that were made offline. They arrive one by one, so there is nothing to tell
// before the round is over.
void NewsToasts::OnOfflineMovesPosted(const GamePostedEvent& event) {
    auto game = Service<IGameDataService>()->GetGameById(event.GameId);
    // Each step gives null if the one before it did, so `room` is also null for a game that is
    // unknown, still running or not part of an arena.
    auto seat = game && game->IsGameOver() ? GetParcel<SitNGoDataParcel>(game->Data) : nullptr;
    auto room = seat ? Service<ILexaroArenaService>()->GetRoomByID(seat->RoomId) : nullptr;
    const bool areMovesAccepted = event.Fate == MovesFate::TAKEN;
    // Accepted moves need no toast while the arena's lobby is open. Moves that came too late are
    // reported even there.
    const bool isSeen =
        areMovesAccepted && Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_ARENA;
    if (!room || isSeen || (room->ExpiresOn && *room->ExpiresOn <= Clock::Instance()->ServerTime())) return;
    Service<IToastService> toasts;
    toasts->DismissToastsForRefId(event.GameId);
    // It doesn't matter if no row fits here, because the row supplies only the theme, which is
    // replaced below.
    auto toast = MakeRoomToast(FindRoomNews([&](auto& news) { return news.room == room->GameType; }),
        areMovesAccepted ? ToastMessage::ARENA_POSTED : ToastMessage::ARENA_TOO_LATE);
    toast->ToastType = ToastType::Arena;
    toast->Theme = ToastUITheme::ARENA;
    toast->Priority = 0;
    toast->RefId = event.GameId;
    toast->ToastSelected = [] { NavigateTo(NavigationViews::LOBBY_ARENA); };
    toasts->QueueToast(toast);
}

// ---- Toasts of the server's rules ----

// A rule limits how often its toast comes. For that, ToastSeen reports that the player has seen the toast.
void NewsToasts::QueueRuleToasts() {
    _ruleToastsQueuedAt = Clock::Instance()->ServerTime();
    for (auto& config : Service<IDynamicConfigService>()->GetAll(toastKind, /*onlyActive=*/true)) {
        auto toast = Make<DynamicToastModel>();
        toast->FeatureId = config->FeatureId;
        // The config may hold a key or the text itself, so the same value is given both as the key
        // and as the default.
        toast->Title = {config->Title, config->Title};
        toast->Message = {config->Message, config->Message};
        toast->Priority = config->Priority;
        toast->ToastType = config->ToastType;
        toast->Theme = config->Theme;
        toast->DeepLink = config->DeepLink;
        toast->WaitsForPlayer = true;
        // The toast would cover the title of a page that the player has opened.
        toast->TestValid = [] { return !Service<IPopupsService>()->IsPopupOpen(); };
        toast->ToastSeen = [id = config->FeatureId] {
            // Without a feature there is no rule to report to.
            if (id == 0) return;
            // Seeing the toast already counts as click, action and conversion, so a tap raises
            // none of these events here.
            RaiseToastEvent<DynamicClickEvent>(id);
            RaiseToastEvent<DynamicActionEvent>(id);
            RaiseToastEvent<DynamicConversionEvent>(id);
        };
        if (!config->DeepLink.Empty()) {
            toast->ToastSelected = [link = config->DeepLink] {
                Service<IDeepLinkService>()->GenerateDeepLink(link);
            };
        }
        Service<IToastService>()->QueueToast(toast);
    }
}

}
