/*
 * Turns the dates of the enabled adventures and the state of the hearts into reminders. Setup
 * drops what an earlier call left, makes a Reminder for the start and the end of an adventure
 * where one is due, and then one for full hearts, which is worked out again with each currency
 * update. A Reminder works alone from then on: a timer leads to the toast, and leaving the game
 * leads to the notification. Both use the same key, due time, switches and condition.
 */
#include "modes/adventures/notifications.h"

#include "app/lobby/api/enums/lobby.h"
#include "app/popups/api/toasts.h"
#include "base/culture.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/config_enable_setting.h"
#include "metagame/api/profile_service.h"
#include "modes/api/adventures_service.h"
#include "modes/api/records/settings.h"
#include "platform/games/api/deep_link_service.h"
#include "sdk/care/api/local_notifications.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"
#include "social/api/records/profile.h"
#include "social/api/records/stat_keys.h"

namespace Lexaro {

namespace {

// The key of `notificationSwitch` has a second use: it is the base of the key under which the
// notification and the toast are filed.
struct ReminderKind {
    LocalizableString title, message;
    const Setting<bool>& notificationSwitch;
    const Setting<bool>& toastSwitch;
};
const ReminderKind StartReminder{"adventures-event-start-title"_text, "adventures-event-start-message"_text,
    Settings::AdventuresStartNotificationEnabled, Settings::AdventuresStartToastEnabled};
const ReminderKind EndReminder{"adventures-event-end-title"_text, "adventures-event-end-message"_text,
    Settings::AdventuresEndNotificationEnabled, Settings::AdventuresEndToastEnabled};
const ReminderKind LivesFullReminder{"adventures-lives-full-title"_text, "adventures-lives-full-message"_text,
    Settings::AdventuresLivesFullNotificationEnabled, Settings::AdventuresLivesFullToastEnabled};

// Players who have never played an adventure are reminded only of the first one that this device has heard
// of. All others are reminded if they have played one recently.
bool IsInterested(bool isFirstAdventure) {
    // The statistic is a day number, and 0 stands for never. With an offset of 14 days, a last
    // game dated March 1 gives true until March 15 begins, and false from then on.
    const int day = Service<ILexaroProfileService>()->Self()->Stats->UserStats.Get(
        "LastDatePlayedDay.TurnBased.TurnsTaken.ADVENTURE");
    if (day == 0) return isFirstAdventure;
    return Now() <
        LexaroStats::LastDatePlayed::GetDate(day).AddDays(Settings::AdventuresEventPlayedOffsetDays());
}

// The lobby is a popup and not a view, so both have to be checked. The string is the asset name
// from AdventuresLobbyPopupConfig and has to change with it.
bool IsInAdventures() {
    return Service<INavigationService>()->Current()->View == NavigationViews::GAME_ARENA_ADVENTURES ||
        Service<IPopupsService>()->GetOpenPopupNameByIndex(0) == "AdventuresLobbyPopupContent";
}

}

// When the player leaves the game, this schedules a notification. If the game is open at the time of the
// reminder, it shows a toast.
class AdventuresNotificationsModule::Reminder {
public:
    const DateTime DueTime;
    Function<bool()> Condition;  // has to be true when the reminder is shown; may be empty

    // The name is localized once, here, so the toast and the notification show it in the language
    // of this moment. `kind` is kept as a reference and has to outlive the reminder, as the
    // constants above do.
    Reminder(
        const ReminderKind& kind, Text key, const Text& adventureName, Ref<LogoModel> logo, DateTime dueTime)
        : DueTime(dueTime),
          _kind(kind),
          _key(std::move(key)),
          _name(LocalizableString(adventureName, adventureName).Localize()),
          _logo(std::move(logo)) {
        _pauseConnection =
            DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
                if (event.IsPaused) ScheduleNotification();
            });
        // Leaving can be reported as a pause, as a lost focus or as both. A second report sets the
        // same key and time again.
        _focusConnection =
            Corvane::SdkService<Corvane::CoreApi>()->OnApplicationFocusChanged.Connect([this](bool inFront) {
                if (!inFront) ScheduleNotification();
            });
        // For a due time in the past no timer starts, and ScheduleNotification returns early as
        // well, so such a reminder stays silent.
        if (Now() <= dueTime) _toastTimer.Start(dueTime);
    }

private:
    // The switch and the condition are checked when the player leaves, because the game may not be
    // running at the due time.
    void ScheduleNotification() {
        if (Now() >= DueTime || !_notificationSwitch.IsEnabled() || (Condition && !Condition())) return;
        Service<ILocalNotificationService>()->Set(_key, DueTime,
            Format(_kind.message.Localize().View(), _name),
            IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::ADVENTURES_LOBBY));
    }
    // Runs at the due time and reads the switch and the condition anew, so a change since the
    // construction counts.
    void QueueToast() {
        if (!_toastSwitch.IsEnabled() || (Condition && !Condition())) return;
        auto toast = Make<LexaroToastModel>();
        toast->ToastType = ToastType::Notification;
        toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
        toast->RefId = _key;
        toast->Title = _kind.title;
        toast->Message = _kind.message;
        toast->MessageParameters = _name;
        // The logo of a start reminder is loaded in the background and may be missing. The toast
        // then has no image.
        if (_logo->LogoSprite.IsValid()) {
            toast->Image = Make<AssetConfig>(_logo->LogoSprite.assetName, _logo->LogoSprite.assetBundleName);
        }
        // In adventures, the player sees the hearts anyway.
        if (&_kind == &LivesFullReminder) toast->TestValid = [] { return !IsInAdventures(); };
        toast->ToastSelected = [] {
            Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::ADVENTURES_LOBBY);
        };
        if (toast->IsToastValid()) Service<IToastService>()->QueueToast(toast);
    }

    // A reference and not a copy, because QueueToast recognizes the hearts reminder by its
    // address. It has to be declared before the switches, which are initialized from it.
    const ReminderKind& _kind;
    const Text _key, _name;
    const Ref<LogoModel> _logo;
    const ConfigEnableSetting _notificationSwitch{_kind.notificationSwitch}, _toastSwitch{_kind.toastSwitch};
    // The timer and both handlers capture `this`, so a reminder must not move in memory. That is
    // why the module holds it by unique_ptr.
    DelayedCallback _toastTimer{[this] { QueueToast(); }};
    Connection _pauseConnection, _focusConnection;
};

// Only references are kept, so both arguments have to outlive the module.
AdventuresNotificationsModule::AdventuresNotificationsModule(
    const AdventuresTreeclimbController& climb, const AdventuresHeartsModel& hearts)
    : _climb(climb), _hearts(hearts) {}
// Has to be defined here, where Reminder is a complete type. The header only declares it, and
// unique_ptr couldn't delete it there.
AdventuresNotificationsModule::~AdventuresNotificationsModule() = default;

// `_connections` holds the currency handler as well as the logo loads from AddStart, so both go
// with the reminders.
void AdventuresNotificationsModule::Clear() {
    _reminders.clear();
    _livesFull = nullptr;
    _connections.Clear();
}

void AdventuresNotificationsModule::Setup() {
    Clear();
    for (auto& tree : _climb.EnabledTreeClimbs) {
        AddStart(*tree);
        AddEnd(*tree);
    }
    ScheduleLivesFull();
    // Each gain or loss of a heart moves the time at which they are full.
    _connections += DomainEvents::RegisterDomainEventHandler<AdventuresCurrencyUpdated>(
        [this](auto&) { ScheduleLivesFull(); });
}

void AdventuresNotificationsModule::AddStart(const LexaroTreeClimbAdventuresDto& tree) {
    static constexpr const char* FirstNameKey = "adventures-event-first-name";
    if (Now() > tree.StartDate) return;
    // Written only once. If "A" is stored, a later "B" doesn't replace it, and `isFirst` below is
    // false for "B".
    if (PlayerPrefsProxy::GetString(FirstNameKey).Empty()) {
        PlayerPrefsProxy::PutString(FirstNameKey, tree.Name);
    }
    // Needed only to get the asset config from the data. It isn't kept.
    AdventuresTreeClimbModel adventure;
    adventure.Hydrate(tree);
    // The shared LogoModel still shows the previous adventure, so the reminder gets a logo of its own.
    auto logo = Make<LogoModel>();
    // The callback shares ownership of the logo, so it may run after this method has returned. The
    // reminder holds the same object and reads it when the toast is made.
    _connections += Service<IAssetService>()->LoadAsset<AdventuresDLCData>(
        adventure.DlcConfig(), [logo](const Ref<AdventuresDLCData>& art) {
            if (art) logo->LogoSprite = art->Looks().LogoStaticPrefab;
        });
    // The adventure's key is appended so that reminders of several adventures don't share one
    // entry.
    auto reminder = std::make_unique<Reminder>(StartReminder,
        Concat(StartReminder.notificationSwitch.Key, '-', tree.Key), tree.Name, logo, tree.StartDate);
    // Whether it is the first adventure is settled now, but the day last played is read when the
    // condition is checked.
    reminder->Condition = [isFirst = PlayerPrefsProxy::GetString(FirstNameKey) == tree.Name] {
        return IsInterested(isFirst);
    };
    _reminders.push_back(std::move(reminder));
}

void AdventuresNotificationsModule::AddEnd(const LexaroTreeClimbAdventuresDto& tree) {
    // With an offset of 7200 seconds, an adventure that ends at 18:00 is announced at 16:00.
    const DateTime reminderTime =
        tree.EndDate.AddSeconds(-Settings::AdventuresEndNotificationOffsetSeconds());
    // These checks are made once, during Setup, and the reminder gets no condition. A score equal
    // to the minimum is enough.
    if (Now() > reminderTime || tree.Complete ||
        tree.CurrentScore < Settings::AdventuresEndNotificationLevelsComplete()) {
        return;
    }
    _reminders.push_back(
        std::make_unique<Reminder>(EndReminder, Concat(EndReminder.notificationSwitch.Key, '-', tree.Key),
            tree.Name, _climb.InfoModel()->LogoModel, reminderTime));
}

// If the hearts are full earlier than expected, the reminder is removed.
void AdventuresNotificationsModule::ScheduleLivesFull() {
    if (_hearts.IsFull()) {
        // A reminder whose time has come is left alone, because full hearts are just what it
        // announces.
        if (_livesFull && Now() < _livesFull->DueTime) {
            Service<ILocalNotificationService>()->Clear(LivesFullReminder.notificationSwitch.Key);
            _livesFull = nullptr;
        }
        return;
    }
    // The text needs the name of an adventure, and `front` below must not be called on an empty
    // list.
    if (_climb.EnabledTreeClimbs.empty()) return;
    // Hearts are missing again, so a waiting toast that says they are full would be wrong.
    Service<IToastService>()->DismissToastsForRefId(LivesFullReminder.notificationSwitch.Key);
    // The next heart has its own time, and each further one takes a whole interval. With 2 of 5
    // hearts, 30 minutes each and the next one at 12:00, two intervals are added, which gives
    // 13:00.
    const DateTime reminderTime = _hearts.NextGeneratedDateTime +
        TimeSpan(_hearts.RefreshInterval.Ticks() * (_hearts.MaxAmount - _hearts.CurrentAmount - 1));
    _livesFull = std::make_unique<Reminder>(LivesFullReminder, LivesFullReminder.notificationSwitch.Key,
        _climb.EnabledTreeClimbs.front()->Name, _climb.InfoModel()->LogoModel, reminderTime);
}

}
