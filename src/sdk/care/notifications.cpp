#include "sdk/care/notifications.h"

#include "base/culture.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/display.h"
#include "engine/notice.h"
#include "engine/random.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_model.h"
#include "metagame/api/profile_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/services/api/user_events.h"
#include "platform/services/disk_based_cache.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/core/core_api.h"
#include "sdk/core/native_info.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/shared_fact.h"

namespace Lexaro {

// The title of the window and of notifications. It names the player, because several players can have
// their windows on one desktop.
static Text WindowTitle() {
    const auto& player = *Service<ILexaroProfileService>()->Self();
    return player.Dto ? Text(Concat(player.DisplayProfileName(), " – Lexaro Live")) : Text("Lexaro Live");
}

// ---- The data of notifications ----

MessagePayload::MessagePayload(const Value::Map& data) {
    const Text type = data.Get("notification_type").ToText();
    IsLocal = type.Null() || type == "local";
    IsHelpshift = ToLower(data.Get("origin").ToText()) == "helpshift";
    Value::Map places;
    if (IsLocal) {
        for (auto& [key, value] : data) places.Set(Text(Replace(key, "APP_EXTRA:", "")), value);
    } else if (const Text message = data.Get("Message").ToText(); !message.Empty()) {
        try {
            places = ParseJson(message).As<Value::Map>();
        } catch (const std::exception&) {
            Log::Error("Failed to deserialize push notification payload", {{"payload", message}});
        }
    }
    DeepLink = places.Get("DeepLink").ToText();
    ContentId = places.Get("ContentId").ToText();
}

Value::Map PushNotificationService::MakeServerData(
    const Text& deepLink, const Text& contentId, const Text& origin) {
    const Value places = Value::Map{{"DeepLink", deepLink}, {"ContentId", contentId}};
    return {{"notification_type", "remote"}, {"message_id", Guid::New().ToString()}, {"origin", origin},
        {"Message", ToJson(places)}};
}

// Reports what happens to a notification. The program's own reminders aren't reported.
static void TrackMessage(const char* event, const Value::Map& data) {
    if (data.Get("notification_type") != Value("remote") || !data.Contains("message_id")) return;
    Value::Map parameters;
    for (auto* key : {"message_id", "campaign_id", "execution_id", "subcampaign_id", "metadata"}) {
        if (const Value value = data.Get(key); !value.None()) {
            parameters.Set(key, value.Is<Value::Map>() ? Text(ToJson(value)) : value.ToText());
        }
    }
    Service<IAnalyticsEventApi>()->TrackCustomEvent(event, parameters);
}

// ---- Notifications that are shown at once ----

// Follows the focus from the start, because the player may switch to another window
// before the sign-in is over.
PushNotificationService::PushNotificationService() {
    _focus = Corvane::SdkService<Corvane::CoreApi>()->OnApplicationFocusChanged.Connect([this](bool inFront) {
        _isInFront = inFront;
        _hasOpened = _hasOpened && inFront;
        // Not at once, because some desktops raise the window before they report which notification the
        // player has clicked on.
        constexpr double secondsToReportClick = 1;
        _noticeRemoval = inFront ? TickerTimeout(secondsToReportClick, &Notice::RemoveAll) : TickerTimeout();
    });
}

void PushNotificationService::Init() {
    _waitingGames.reset();
    Corvane::SdkService<Corvane::PushTokenProvider> token;
    if (token->Get().Empty()) token->Set(Guid::New().ToString());
    Corvane::SdkService<Corvane::UserIdProvider> player;
    _connections += player->Changed.Connect([this](const Text& id) { ReportPushToken(id); });
    ReportPushToken(player->Get());
    _connections +=
        Corvane::SdkService<Corvane::CoreApi>()->OnDeepLinkRequested.Connect([this](const Text& link) {
            if (link == "vodivivoru://tryNotificationsApproval") SetPushEnabled(true);
        });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>(
        [this](auto&) { UpdateWaitingGames(); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameCacheUpdatedEvent>(
        [this](auto&) { UpdateWaitingGames(); });
    // The player may have chosen another name.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { UpdateTitle(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LivePVPInviteShownEvent>([this](auto& event) {
        NotifyOfGame(event.GameId, {event.InviterId}, "{1}: {0}", "LIVEPVP_TOAST:INVITE_ANSWER");
    });
}

void PushNotificationService::ReportPushToken(const Text& userId) {
    if (userId.Empty()) return;
    const bool isReported = std::exchange(_tokenReportedFor, userId) == userId;
    if (isReported) return;
    Service<IAnalyticsEventApi>()->TrackCustomEvent("sys.push_token_received",
        {{"push_token", Corvane::SdkService<Corvane::PushTokenProvider>()->Get()}});
}

bool PushNotificationService::IsPushEnabled() const {
    return Corvane::NativeInfo::GetPushNotificationsEnabled();
}

void PushNotificationService::SetPushEnabled(bool enabled) {
    if (IsPushEnabled() == enabled) return;
    Corvane::NativeInfo::SetPushNotificationsEnabled(enabled);
    Service<IAnalyticsEventApi>()->TrackDeviceProperty("sys.push_enabled", enabled);
    auto publish = [](auto&& event) {
        Service<IDataEventService>()->Publish(event);
        DomainEvents::Raise(event);
    };
    if (enabled) {
        publish(PushEnabledEvent());
    } else {
        publish(PushDisabledEvent());
    }
}

void PushNotificationService::UpdateWaitingGames() {
    auto me = Service<ILexaroProfileService>()->Self();
    if (!me) return;
    std::map<Text, std::vector<int>> waitingGames;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (!game || game->IsGameOver() || !GameModeExtensions::IsPersistentPvP(game->GameMode)) continue;
        if (game->CurrentPlayerId != me->UserId) continue;
        if (game->Status != GameStatus::Requested && game->Status != GameStatus::Playing) continue;
        for (auto& player : game->Players) {
            if (player->UserId != me->UserId) waitingGames[game->GameId].push_back(player->UserId);
        }
    }
    const auto previousGames = std::exchange(_waitingGames, waitingGames);
    UpdateTitle();
    // There is no notification for games that were waiting when the program started.
    if (!previousGames) return;
    for (auto& [gameId, opponents] : waitingGames) {
        if (previousGames->contains(gameId)) continue;
        const auto game = Service<IGameDataService>()->GetGameById(gameId);
        const bool isClockRunning = ModeRules::HasPlayerClocks(game->GameMode);
        NotifyOfGame(
            gameId, opponents, "{0} ({1})", isClockRunning ? "TOURNAMENT_YOUR_TURN" : "LOCAL_PUSH_YOUR_TURN");
    }
}

void PushNotificationService::UpdateTitle() {
    const size_t waitingGames = _waitingGames ? _waitingGames->size() : 0;
    const Text title = WindowTitle();
    Display::SetTitle(waitingGames ? Text(Concat('(', waitingGames, ") ", title)) : title);
}

// Shows a notification such as "It's your turn! (Alice)". In the pattern, {0} stands for the message and {1}
// for the opponents. The names of strangers have to be loaded first.
void PushNotificationService::NotifyOfGame(
    const Text& gameId, const std::vector<int>& opponents, const char* pattern, const char* message) {
    Service<ILexaroPlayerService>()->GetPlayers(
        opponents, [self = Weak(this), gameId, pattern, message](const auto& players) {
            if (!self) return;
            std::vector<Text> names;
            for (auto& player : players) names.push_back(player->DisplayName());
            const Text text = LocalizableString(message).Localize();
            self->Notify(names.empty() ? text : Text(Format(pattern, text, Join(names, ", "))),
                MakeServerData(
                    IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::GAME, gameId), gameId));
        });
}

void PushNotificationService::Notify(const Text& message, const Value::Map& data) {
    if (_isInFront || !IsPushEnabled()) return;
    TrackMessage("sys.push_message_received", data);
    Notice::Show(WindowTitle(), message, [self = Weak(this), data] {
        if (self) self->OnClicked(data);
    });
}

void PushNotificationService::OnClicked(const Value::Map& data) {
    Display::BringToFront();
    TrackMessage("sys.push_message_clicked", data);
    if (std::exchange(_hasOpened, true)) return;
    LogInfo().Message(Concat("Handling Notification Open: ", ToJson(Value(data))));
    const MessagePayload payload(data);
    if (payload.IsHelpshift) Service<ICustomerSupportApi>()->StartSupportConversation();
    if (!payload.ContentId.Empty()) DomainEvents::Raise(PushReceivedEvent{payload.ContentId});
    // The link is treated like one from outside, because the game may be over by now, or a
    // tutorial may be running.
    if (!payload.DeepLink.Empty()) {
        DomainEvents::Raise(
            DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(payload.DeepLink, /*isNative=*/true)});
    }
}

// ---- Reminders for later ----

static const CacheKey ScheduleKey("scheduled_local_notes", 2);

void LocalNotificationService::Init() {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>([this](auto&) { ClearAll(); });
    _connections += Clock::Instance()->SecondTicker.Connect([this] { ShowDueReminders(); });
    auto now = Clock::Instance()->ServerTime();
    auto schedule = Schedule();
    // Drops what fell due while the program was closed.
    for (auto& [key, note] : OrderedMap(schedule->Schedule)) {
        if (note->When <= now) schedule->Schedule.Remove(key);
    }
    SaveSchedule(schedule);
}

Ref<LocalNotificationSchedule> LocalNotificationService::Schedule() const {
    auto savedSchedule = Service<DiskBasedCache>()->Get<Ref<LocalNotificationSchedule>>(ScheduleKey);
    return savedSchedule ? savedSchedule : Make<LocalNotificationSchedule>();
}
void LocalNotificationService::SaveSchedule(Ref<LocalNotificationSchedule> schedule) {
    Service<DiskBasedCache>()->Set(ScheduleKey, std::move(schedule));
}

// A random delay, so that not all players come back at the same moment. The setting has the
// longest delay for each key.
static const Setting<OrderedMap<Text, Text>> MaxDelaySeconds{"local-notifications-max-delay-seconds"};

static int DrawDelaySeconds(const Text& key) {
    const int number = ParseNumber<int>(MaxDelaySeconds().Get(key, "0")).value_or(0);
    const int maxDelay = std::abs(std::max(number, -INT_MAX));
    return maxDelay ? Random::Range(0, maxDelay) : 0;
}

void LocalNotificationService::Set(
    const Text& key, DateTime when, const Text& message, const Text& deepLink, std::optional<DateTime> end) {
    ShowDueReminders();
    if (when <= Clock::Instance()->ServerTime()) return Clear(key);
    when = when.AddSeconds(DrawDelaySeconds(key));
    auto schedule = Schedule();
    auto existing = schedule->Schedule.Get(key);
    constexpr double toleranceSeconds = 5;
    const bool isUnchanged = existing && existing->Message == message && existing->Deeplink == deepLink &&
        existing->End == end && std::abs((existing->When - when).TotalSeconds()) <= toleranceSeconds;
    if (isUnchanged) return;
    auto note = Make<LocalNotification>();
    note->When = when;
    note->Message = message;
    note->Deeplink = deepLink;
    note->End = end;
    schedule->Schedule.Set(key, note);
    SaveSchedule(schedule);
}

void LocalNotificationService::Clear(const Text& key) {
    ShowDueReminders();
    auto schedule = Schedule();
    if (schedule->Schedule.Remove(key)) SaveSchedule(schedule);
}

void LocalNotificationService::ClearAll() {
    SaveSchedule(Make<LocalNotificationSchedule>());
}

// Called every second, and before a reminder is replaced or cleared. Otherwise a reminder that has just
// fallen due could be lost, because the feature that planned it may notice first that a new day has begun.
// If the computer has slept for long, late reminders are dropped.
void LocalNotificationService::ShowDueReminders() {
    // What fell due at midnight should still appear in the morning.
    static const TimeSpan longestDelay = TimeSpan::FromHours(12);
    const DateTime now = Clock::Instance()->ServerTime();
    const auto schedule = Schedule();
    std::vector<Ref<LocalNotification>> due;
    for (auto& [key, note] : OrderedMap(schedule->Schedule)) {
        if (note->When > now) continue;
        due.push_back(note);
        schedule->Schedule.Remove(key);
    }
    if (due.empty()) return;
    SaveSchedule(schedule);
    for (auto& note : due) {
        const bool isOver = note->End && *note->End <= now;
        if (!isOver && IsFresh(note->When, longestDelay, now)) {
            Service<PushNotificationService>()->Notify(note->Message, {{"DeepLink", note->Deeplink}});
        }
    }
}

}
