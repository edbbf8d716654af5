/*
 * Turns the player's POINTS_IN_PERIOD challenges into the model of the daily chests, and opens the
 * assigned one. Updated challenges go through Refresh to Hydrate, which picks one state for the
 * views and then raises the change. Collect sends the dismissal to the challenges service and sets
 * _isBusy until StopWaiting, which can be reached by the server's answer as well as by the claimed
 * or postponed event. _openedChestId covers the time in which a claimed chest is still assigned.
 * Unlocks by video are saved in the player prefs with the day on which they were earned.
 */
#include "metagame/challenges/daily_point_chest_service.h"

#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/settings.h"
#include "modes/api/daily_puzzle_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/game_day.h"
#include "platform/games/api/deep_link_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/care/api/local_notifications.h"

namespace Lexaro {

static constexpr const char* ReadyReminderKey = "daily_point_chests_timer_reset";

// ---- The model ----

void DailyPointChestModel::Hydrate(
    Ref<ChallengeModel> assigned, std::optional<DateTime> nextRefill, bool isOpened) {
    using enum DailyPointChestStates;
    ResetTime = assigned ? assigned->Dto->Expiration : nextRefill;
    CurrentChallenge = assigned;
    // With a chest of a middle tier assigned, the first chest and all lower tiers count as
    // claimed, and its own tier and the higher ones don't. While the first chest is assigned, none
    // is claimed; with no chest assigned, all are.
    for (auto& chest : AvailableChallenges) {
        // The chests are assigned one after the other: a new player's first chest, then the others by tier.
        chest->Claimed = !assigned ||
            (!assigned->IsFtueChest() && (chest->IsFtueChest() || chest->Dto->Tier < assigned->Dto->Tier));
    }
    if (!assigned) {
        ChestState = Offline;
    } else if (isOpened) {
        // Tested before IsComplete, because an opened chest is still assigned and complete until
        // the challenges are updated. In the other order, the player would be offered the same
        // chest again.
        ChestState = Loading;
    } else if (assigned->IsComplete()) {
        ChestState = ReadyToCollect;
    } else {
        ChestState = AvailableChallenges.empty() ? Loading : Online;
    }
    // Raised after all fields are set, so that listeners don't see a new state with an old
    // challenge.
    RaiseChange();
}

// Without a current chest, the last available one is shown. The result is null if there is
// neither, which also keeps back() away from an empty list.
Ref<ChallengeModel> DailyPointChestModel::ShownChallenge() const {
    return CurrentChallenge || AvailableChallenges.empty() ? CurrentChallenge : AvailableChallenges.back();
}

// An index outside the list, such as -1, gives false. The range is tested first because the access
// by index doesn't check it.
bool DailyPointChestModel::IsCurrentChallenge(int index) const {
    return CurrentChallenge && index >= 0 && index < std::ssize(AvailableChallenges) &&
        AvailableChallenges[size_t(index)]->ChallengeId() == CurrentChallenge->ChallengeId();
}

// ---- Following the challenges ----

void DailyPointChestService::Init() {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChallengesUpdatedEvent>([this](auto&) { Refresh(); });
    _connections += DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>(
        [this](auto&) { Model->Hydrate(nullptr, std::nullopt); });
    // The list is emptied before Hydrate raises the change, so listeners already find no chests,
    // and ShownChallenge returns null. ClearCacheEvent above keeps the list, and Hydrate marks its
    // chests as claimed.
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        Service<ILoadingScreenService>()->StopLoading(this);
        Model->AvailableChallenges.clear();
        Model->Hydrate(nullptr, std::nullopt);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<DailyPuzzleLocalNotificationSetEvent>(
        [](auto&) { Service<ILocalNotificationService>()->Clear(ReadyReminderKey); });
    // Ends just the loading screen. _isBusy stays set, so a second Collect is still refused while
    // the claim is running.
    _connections +=
        _challenges->OnClaiming.Connect([this] { Service<ILoadingScreenService>()->StopLoading(this); });
    _connections += _challenges->OnPostponed.Connect([this](const Text& id) {
        if (CurrentChallenge() && CurrentChallenge()->Id() == id) StopWaiting();
    });
    _connections += _challenges->OnClaimed.Connect([this](const Text& id) {
        if (!CurrentChallenge() || CurrentChallenge()->Id() != id) return;
        // Has to be set before Refresh, which compares the assigned chest with it and then shows
        // Loading instead of ReadyToCollect.
        _openedChestId = id;
        Refresh();
        StopWaiting();  // without waiting for the updated challenges, which may take long
    });
    Refresh();
}

void DailyPointChestService::Refresh() {
    if (!_challenges->IsLoaded()) return;
    auto assigned = _challenges->GetActiveByType(ChallengeType::POINTS_IN_PERIOD);
    // Replaced before Hydrate, which sets the Claimed flags on these chests and tests whether the
    // list is empty.
    Model->AvailableChallenges = _challenges->GetAvailableByType(ChallengeType::POINTS_IN_PERIOD);
    Model->Hydrate(assigned.empty() ? nullptr : assigned[0], _challenges->NextRefill(),
        !assigned.empty() && assigned[0]->Id() == _openedChestId);
    ScheduleChestAvailablePushNotification();
}

void DailyPointChestService::ScheduleChestAvailablePushNotification() {
    // A missing refill becomes the earliest date and so counts as past, which means that no
    // reminder is set.
    const DateTime refill = _challenges->NextRefill().value_or(DateTime::Min());
    if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode() ||
        refill <= Clock::Instance()->ServerTime()) {
        return;
    }
    // The reminder of the daily puzzle mentions the chests, too.
    if (auto puzzle = CommonServiceFactory::GetServiceIfExists<IDailyPuzzleService>();
        puzzle && puzzle->IsLocalNotificationSet()) {
        return;
    }
    const LocalizableString message{"LOCAL_PUSH_DAILY_POINTS_CHEST_READY"_text};
    Service<ILocalNotificationService>()->Set(ReadyReminderKey, refill, message.Localize(),
        IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::HOME_LOBBY));
}

// ---- Collecting ----

void DailyPointChestService::Collect(Answer<bool> collected) {
    using enum ChallengesService::Dismissal;
    // A call during a running one fails, but a call without a chest succeeds, since nothing is
    // left to collect.
    if (_isBusy) return collected(false);
    if (!CurrentChallenge()) return collected(true);
    _isBusy = true;
    Service<ILoadingScreenService>()->StartLoading(
        this, {this, &DailyPointChestService::StopWaiting}, LoadingScreenType::SERVER_CHEST);
    auto dismissal = Plain;
    // The connection is tested first, so during live PvP the dismissal is ToInbox even if videos
    // are enabled.
    if (Service<ILivePVPService>()->IsConnected()) {
        dismissal = ToInbox;
    } else if (DPCAdsEnabled()) {
        dismissal = ViaAd;
    }
    _challenges->Dismiss(CurrentChallenge()->Id(), dismissal,
        [self = Weak(this), collected = std::move(collected)](HarbixResponse<> result) {
            // The service may be gone when the answer arrives. The caller gets its answer in any
            // case.
            if (self) self->StopWaiting();
            // The player knows now how to open a chest, so the tutorial isn't needed any more.
            if (result.IsSuccess()) {
                Service<ITriggerService>()->FtueCompleteSequence(FtueSequences::DAILY_CHEST);
            }
            collected(result.IsSuccess());
        });
}

void DailyPointChestService::StopWaiting() {
    // This also lets the player leave the board again, because _boardLeave tests the flag.
    _isBusy = false;
    Service<ILoadingScreenService>()->StopLoading(this);
}

// ---- Videos ----

static Text AdUnlockKey(const Text& challengeId) {
    return Concat(Service<ILexaroProfileService>()->Self()->UserId, "-", challengeId, "-AdUnlock");
}

// If this device can't show videos, they don't lock any chests.
bool DailyPointChestService::DPCAdsEnabled() const {
    return Settings::ChallengesAdUnlockEnabled() &&
        Service<IAdsService>()->IsRewardedVideoEligible(AdsPlacement::DPC_UNLOCK);
}

// The chests have the same ids every day, so an unlocked chest is saved with the date.
static Text TodaysDate() {
    return Today().Format("yyyy-MM-dd");
}

// An unlock from yesterday no longer matches, so the lock returns with the new day without any
// cleanup. DPCAdsEnabled isn't considered here: true alone doesn't mean that a video is needed.
bool DailyPointChestService::CheckAdLock(const Text& challengeId) const {
    return PlayerPrefsProxy::GetString(AdUnlockKey(challengeId)) != TodaysDate();
}

void DailyPointChestService::UnlockChallengeViaAd(const Text& challengeId, Answer<bool> unlocked) {
    if (!DPCAdsEnabled()) return unlocked(false);
    Service<IAdsService>()->ShowRewardedVideo(AdsPlacement::DPC_UNLOCK,
        [key = AdUnlockKey(challengeId), unlocked = std::move(unlocked)](bool watched) mutable {
            if (!watched) return unlocked(false);
            // The date is taken after the video, so a video that runs past midnight unlocks the
            // chest for the new day. It is saved before the refresh, so code that reacts to the
            // updated challenges finds the chest unlocked.
            PlayerPrefsProxy::PutString(key, TodaysDate());
            Service<ChallengesService>()->RefreshAllChallengesFromServer(
                [unlocked = std::move(unlocked)](auto) { unlocked(true); });
        });
}

}
