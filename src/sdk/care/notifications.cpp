#include "sdk/care/notifications.h"

#include "engine/display.h"
#include "engine/notice.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/profile_model.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/services/api/user_events.h"
#include "platform/services/disk_based_cache.h"
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/core/core_api.h"
#include "sdk/core/native_info.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

static constexpr const char* program = "Lexaro Live";

// ---- Now ----

void PushNotificationService::Init() {
    _connections.Clear();
    _onTurn.reset();
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>([this](auto&) { CountGames(); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameCacheUpdatedEvent>([this](auto&) { CountGames(); });
    _connections += Corvane::SdkService<Corvane::CoreApi>()->OnApplicationFocusChanged.Connect([this](bool inFront) { _inFront = inFront; });
}

bool PushNotificationService::IsPushEnabled() const { return Corvane::NativeInfo::GetPushNotificationsEnabled(); }

void PushNotificationService::SetPushEnabled(bool enabled) {
    if (IsPushEnabled() == enabled) return;
    Corvane::NativeInfo::SetPushNotificationsEnabled(enabled);
    auto tell = [](auto&& event) {
        Service<IDataEventService>()->Publish(event);
        DomainEvents::Raise(event);
    };
    enabled ? tell(PushEnabledEvent()) : tell(PushDisabledEvent());
}

void PushNotificationService::CountGames() {
    auto me = Service<ILexaroProfileService>()->Self();
    if (!me) return;
    std::set<Text> waiting;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (game && !game->IsGameOver() && GameModeExtensions::IsPersistentPvP(game->GameMode) && game->CurrentPlayerId == me->UserId &&
            (game->Status == GameStatus::Requested || game->Status == GameStatus::Playing)) {
            waiting.insert(game->GameId);
        }
    }
    Display::SetTitle(waiting.empty() ? Text(program) : Text(Concat('(', waiting.size(), ") ", program)));
    auto before = std::exchange(_onTurn, waiting);
    for (auto& game : waiting) {
        if (before && !before->contains(game)) Notify(LocalizableString("LOCAL_PUSH_YOUR_TURN").Localize(), IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::GAME, game));
    }
}

void PushNotificationService::Notify(const Text& message, const Text& deepLink) {
    if (_inFront || !IsPushEnabled()) return;
    Notice::Show(program, message, [self = Weak(this), deepLink] {
        if (self) self->Open(deepLink);
    });
}

void PushNotificationService::Open(const Text& deepLink) {
    Display::BringToFront();
    // From outside, as it were: the game may be over by now, and a tutorial may run.
    if (!deepLink.Empty()) DomainEvents::Raise(DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(deepLink, true)});
}

// ---- Later ----

static const CacheKey scheduleKey("scheduled_local_notes", 2);

void LocalNotificationService::Init() {
    _connections.Clear();
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>([this](auto&) { ClearAll(); });
    _connections += Clock::Instance()->SecondTicker.Connect([this] { ShowDue(); });
    auto now = Clock::Instance()->ServerTime();
    auto schedule = Schedule();
    for (auto& [key, note] : OrderedMap(schedule->Schedule)) {
        if (note->When <= now) schedule->Schedule.Remove(key);
    }
    Keep(schedule);
}

Ref<LocalNotificationSchedule> LocalNotificationService::Schedule() const {
    auto kept = Service<DiskBasedCache>()->Get<Ref<LocalNotificationSchedule>>(scheduleKey);
    return kept ? kept : Make<LocalNotificationSchedule>();
}
void LocalNotificationService::Keep(Ref<LocalNotificationSchedule> schedule) { Service<DiskBasedCache>()->Set(scheduleKey, std::move(schedule)); }

void LocalNotificationService::Set(const Text& key, DateTime when, const Text& message, const Text& deepLink) {
    if (when <= Clock::Instance()->ServerTime()) return Clear(key);
    auto schedule = Schedule();
    auto known = schedule->Schedule.Get(key);
    if (known && known->When == when && known->Message == message && known->Deeplink == deepLink) return;
    auto note = Make<LocalNotification>();
    note->When = when;
    note->Message = message;
    note->Deeplink = deepLink;
    schedule->Schedule.Set(key, note);
    Keep(schedule);
}

void LocalNotificationService::Clear(const Text& key) {
    auto schedule = Schedule();
    if (schedule->Schedule.Remove(key)) Keep(schedule);
}

void LocalNotificationService::ClearAll() { Keep(Make<LocalNotificationSchedule>()); }

void LocalNotificationService::ShowDue() {
    auto now = Clock::Instance()->ServerTime();
    auto schedule = Schedule();
    for (auto& [key, note] : OrderedMap(schedule->Schedule)) {
        if (note->When > now) continue;
        Clear(key);
        Service<PushNotificationService>()->Notify(note->Message, note->Deeplink);
    }
}

}
