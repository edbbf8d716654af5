/*
 * Reminds the player of charms that end soon, with toasts in the running program and with
 * notifications of the desktop. Both modules ask FindLeadSeconds which of the configured warning
 * times comes next. Toasts form a chain: a timer queues one, and once that has been seen,
 * ScheduleToast starts the timer for the next. Notifications are set ahead of time, one per
 * inactive charm up to a limit, and leftovers of the previous Update are cleared.
 */
#include "metagame/cosmetics/charms/charm_reminders.h"

#include "app/popups/api/toasts.h"
#include "base/culture.h"
#include "framework/assets/time_format.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "sdk/care/api/local_notifications.h"

namespace Lexaro {

static std::optional<DateTime> ExpirationOf(const OwnedCharmModel& charm) {
    return charm.TimerModel ? charm.TimerModel->ExpireTime() : std::nullopt;
}
// Negative after the end. A charm without an expiration gets 0, for which FindLeadSeconds finds
// nothing, so it has no reminders.
static double SecondsLeft(const OwnedCharmModel& charm) {
    return ExpirationOf(charm) ? (*ExpirationOf(charm) - Clock::Instance()->ServerTime()).TotalSeconds() : 0;
}

// Returns the longest of the times in `setting` that is shorter than `secondsLeft`.
static std::optional<double> FindLeadSeconds(
    const Setting<std::vector<double>>& setting, double secondsLeft) {
    auto times = setting();
    // With 3600, 600 and 60 in the setting, 700 seconds left give 600, exactly 600 give 60, and 50
    // give nothing.
    std::erase_if(times, [&](double time) { return time < 0 || time >= secondsLeft; });
    return times.empty() ? std::nullopt : std::optional(std::ranges::max(times));
}

// ---- Toasts ----

static Ref<LexaroToastModel> MakeCharmToast(const OwnedCharmModel& charm, LocalizableString message) {
    auto toast = Make<LexaroToastModel>();
    toast->ToastType = ToastType::CharmAboutToExpire;
    toast->Priority = ToastPriorities::CHARM_ABOUT_TO_EXPIRE;
    toast->RefId = charm.VariantId;
    toast->Title = {nullptr, charm.Name()};
    toast->Message = std::move(message);
    toast->Image = charm.CommonCharmCommodity->GetBestHeaderIcon(1);
    toast->ToastSelected = [] { Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::INBOX_LOBBY); };
    return toast;
}

void CharmsToastNotificationModule::ShowExpiredToast(const OwnedCharmModel& charm) {
    Service<IToastService>()->QueueToast(MakeCharmToast(charm, "CHARM_TOAST_OVER"_text));
}

void CharmsToastNotificationModule::Update(const ICharmsService::Charms& charms) {
    // The map is emptied before the loop, so a ToastSeen that runs during the dismissals finds no
    // entry and schedules nothing.
    for (auto& [charm, timer] : std::exchange(_toastTimers, {})) {
        Service<IToastService>()->DismissToastsForRefId(charm->VariantId);
    }
    for (auto& charm : charms) ScheduleToast(charm->Model);
}

void CharmsToastNotificationModule::ScheduleToast(const Ref<OwnedCharmModel>& charm) {
    // Rounded down, so that a toast that has just been shown isn't scheduled again.
    const double secondsLeft = std::floor(SecondsLeft(*charm));
    const auto leadSeconds =
        FindLeadSeconds(Settings::CharmsToastNotificationSecondsBeforeExpiration, secondsLeft);
    if (!leadSeconds) return;
    // TestValid gets a plain pointer to the toast, since a Ref inside the toast's own callback
    // would keep it alive forever.
    auto toast = MakeCharmToast(*charm, "CHARM_TOAST_EXPIRES"_text);
    // The toast may have to wait for the end of a match, so the time is calculated when the toast appears.
    toast->TestValid = [toast = toast.Get(), charm] {
        // The inner rounding drops fractions: 600.8 seconds give 10 minutes instead of 11. Less
        // than one second gives 0, and the toast isn't valid any more.
        const double minutes = std::ceil(std::floor(SecondsLeft(*charm)) / 60);
        toast->MessageParameters =
            FormatTime(TimeSpan::FromMinutes(minutes), TimeRangeDisplay::SHORT_WITHOUT_ZEROES);
        return minutes > 0;
    };
    toast->ToastSeen = [self = Weak(this), charm] {
        // The entry stays in the map after its timer has fired. If Update has dropped the charm
        // since, the entry is missing and the chain ends.
        if (self && self->_toastTimers.contains(charm)) self->ScheduleToast(charm);
    };
    _toastTimers[charm] = TickerTimeout(secondsLeft - *leadSeconds, [toast, charm] {
        if (SecondsLeft(*charm) <= 0) return;  // the computer was asleep when the charm expired
        Service<IToastService>()->DismissToastsForRefId(toast->RefId);
        Service<IToastService>()->QueueToast(toast);
    });
}

// ---- Notifications of the desktop ----

void CharmsLocalNotificationModule::Update(ICharmsService::Charms inactiveCharms) {
    Service<ILocalNotificationService> notifications;
    auto oldKeys = std::exchange(_scheduledKeys, {});
    // The charms that end first get the places below the limit. Those without an expiration go
    // last.
    std::ranges::stable_sort(inactiveCharms, {},
        [](auto& charm) { return ExpirationOf(*charm->Model).value_or(DateTime::Max()); });
    for (auto& controller : inactiveCharms) {
        if (std::ssize(_scheduledKeys) >= Settings::CharmsMaxNotificationsCount()) break;
        const OwnedCharmModel& charm = *controller->Model;
        const auto leadSeconds =
            FindLeadSeconds(Settings::CharmsLocalNotificationSecondsBeforeExpiration, SecondsLeft(charm));
        if (!leadSeconds) continue;
        const Text key = *_scheduledKeys.insert(Concat("charms_", charm.ActivationId)).first;
        const LocalizableString message{"LOCAL_PUSH_CHARM_EXPIRES_SOON"_text};
        notifications->Set(key, ExpirationOf(charm)->AddSeconds(-*leadSeconds),
            FormatInvariant(message.Localize().View(), charm.Name()),
            IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::INBOX_LOBBY), ExpirationOf(charm));
        oldKeys.erase(key);
    }
    // What is left belongs to charms that are gone, activated, beyond the limit or past their last
    // warning time.
    for (auto& key : oldKeys) notifications->Clear(key);
}

}
