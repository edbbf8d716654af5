/*
 * Shows a new level with its rewards and leads the player through collecting them. ProcessConfig
 * fills the fields and subscribes to events, and the player may first watch a video for higher
 * rewards. After that, Proceed moves _step from OFFER through BOXES and FEATURES to END: rewards
 * fly up, boxes are opened, and unlocked features get their turn. _isWaiting holds Proceed back
 * while a video, a box or a feature has yet to answer, and their callbacks call Resume. Settle
 * finally sends boxes that are still unopened to the inbox and posts the result.
 */
#include "metagame/rewards/level_up_popup.h"

#include "app/popups/api/error_popups.h"
#include "base/culture.h"
#include "base/strings.h"
#include "engine/parts.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/records/dynamic_content.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/reward_sums.h"
#include "metagame/api/score_service.h"
#include "metagame/api/triggers.h"
#include "metagame/collections/card_packs.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

// The longest wait for the server's answer after a video. Then the popup goes on without the
// higher rewards.
static constexpr double ServerTimeoutSeconds = 10;

static void ReportVideoOffer(const char* interactionType, const char* button = nullptr) {
    ScreenInteractionEvent event;
    event.ScreenName = "levelup";
    event.EntityName = "levelup_upsell";
    event.InteractionCategory = "rewarded_video";
    event.InteractionType = interactionType;
    event.ButtonName = button;
    Service<IDataEventService>()->Publish(event);
}

static bool IsBlockingEvent(const DynamicContentEvent& event) {
    using enum DynamicComponentType;
    constexpr DynamicComponentType popups[] = {GAME_POPUP, LIVE_OPS_POPUP_CONFIG, LIVE_OPS_POPUP_CONFIG_R13,
        LIVE_OPS_GENERIC_POPUP_CONFIG, LIVE_OPS_PURCHASE_POPUP_CONFIG_R13,
        LIVE_OPS_BUNDLE_PURCHASE_POPUP_CONFIG_R13};
    // Only popups that answer the trigger raised after the rewards count. Content of other types,
    // or for other triggers, doesn't hold this popup up.
    return event.GameTrigger == Triggers::LevelUpPostRewards &&
        std::ranges::count(popups, event.ContentType) > 0;
}

static void AddBoxes(const auto& lines, std::vector<Ref<HarbixRewardModel>>& boxes) {
    for (auto& line : lines) {
        auto rewards =
            HarbixRewardModel::Parse(line->CommodityKey, line->Quantity, line->CommodityInstanceIds);
        for (auto& reward : rewards) {
            // One line can yield several rewards. Chests and card packs without a box id are left
            // out, because the list is for boxes that can be opened from here.
            if (!reward->PrizeBoxId.Empty() && (reward->IsChest() || reward->IsCardPack())) {
                boxes.push_back(reward);
            }
        }
    }
}

void LevelUpPopupContent::Describe(PartFields& f) {
    PopupContent::Describe(f);
    PART_FIELDS(f, LevelUpPopupContent, _confetti, _flyDelay, _closeDelay);
}

void LevelUpPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _level, _opened, _hasTens, _hasHundreds, _rewards, _boostedRewards, _isAlone,
        _hasBoxes, _waitingChests, _isBusy, _isOver, _isOnline, _canBoostRewardsWithAd,
        _isRewardedVideoLoaded, _canClaimBoostedRewards, _coinsForVideo, _continue, _watchAd, _skip,
        _tooltipTrigger);
    PopupContent::Fields(binder);
}

// Returns a line with the unlocked features, such as "New: Adventures, Gauntlet, Coach". Returns "" if the
// only one has a popup of its own, which will show it.
static Text UnlockedFeaturesText(const LeveledUpEvent& event) {
    // The lock, the name, and whether the feature has a popup of its own.
    const std::tuple<FeatureLocks, LocalizableString, bool> features[] = {
        {FeatureLocks::ADVENTURES, "ADVENTURES_TITLE"_text, true},
        {FeatureLocks::META, "COLLECTIONS_TITLE"_text, !Settings::CollectionsEnabled()},
        {FeatureLocks::GAUNTLET, "GAUNTLET_TITLE"_text, false},
        {FeatureLocks::EDUCATION, "COACH_TITLE"_text, false},
        {FeatureLocks::ARENAS, "FOOTER_ARENAS"_text, true},
        {FeatureLocks::SHOWDOWN, "SHOWDOWN_TITLE"_text, false},
        {FeatureLocks::DUELS, "DUELS_TITLE"_text, true},
        {FeatureLocks::EXERCISES, "EVENT_TITLE:Exercises"_text, true},
        {FeatureLocks::LEXARO_MASTERS, "EVENT_TITLE:Masters"_text, false},
        {FeatureLocks::LEXARO_SCORE, "SCORE_TITLE"_text, true},
    };
    std::vector<Text> names;
    bool isLeftToPopup = true;
    for (auto& [lock, name, hasPopup] : features) {
        const int level = Service<ILevelUpService>()->GetLevelToUnlock(lock);
        // Several levels can be gained at once, so the range excludes the old level and includes
        // the new one. From level 4 to 6, features of levels 5 and 6 are listed, but not those of
        // level 4.
        if (level <= event.LevelBefore || level > event.Level) continue;
        if (lock == FeatureLocks::LEXARO_SCORE && !Service<IScoreService>()->IsFeatureEnabled()) continue;
        names.push_back(name.Localize());
        // This is true only while the single name found so far has its own popup. Adventures alone
        // gives "", Gauntlet alone gives a line, and Adventures with Duels gives a line with both.
        // With no names the initial true stays, which also gives "".
        isLeftToPopup = hasPopup && names.size() == 1;
    }
    return isLeftToPopup ? "" : Format("LEVEL_UP_OPENED"_text.Localize(), Join(names, ", "));
}

// Returns a line such as "In your inbox: Silver chest", or "" if there is no chest among the rewards.
static Text WaitingChestsText(const ObservableList<Ref<HarbixRewardModel>>& rewards) {
    std::vector<Text> names;
    for (auto reward : rewards) {
        if (reward->IsChest()) names.push_back(CommodityName(reward->CommodityKey, reward->Quantity));
    }
    return names.empty() ? "" : Format("LEVEL_UP_CHEST_WAITS"_text.Localize(), Join(names, ", "));
}

void LevelUpPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& model = ConfigAs<Config>().Model;
    _level.Set(model.Level);
    _opened.Set(UnlockedFeaturesText(model));
    _hasTens.Set(model.Level >= 10);
    _hasHundreds.Set(model.Level >= 100);
    _rewards.AddRange(SumUpRewards(model.Rewards));
    // The boxes come from the reward lines themselves, with their instance ids, and not from the
    // sums that are shown.
    AddBoxes(model.Rewards, _unopenedBoxes);
    _hasBoxes.Set(!_unopenedBoxes.empty());
    // The hint about the inbox is shown only if no box can be opened here. It reads _rewards, so
    // the list has to be filled before.
    if (!_hasBoxes) _waitingChests.Set(WaitingChestsText(_rewards));
    _isAlone.Set(_rewards.Count() < 2);
    _isOnline.Set(NetworkHealthHelper::IsInternetReachable());
    // This comes after _rewards is filled, because the extra coins are the difference between both
    // lists.
    if (!model.BoostedRewards.empty()) CheckRewardedVideoAvailability();
    SubscribeToEvents();

    // The hold lasts as long as its connection, which Settle drops together with the event
    // handlers.
    _connections += Service<IRewardService>()->HoldCounters();
    Service<ITriggerService>()->CheckTrigger(
        FtueSequences::LEVEL_UP, /*callback=*/nullptr, /*allowDynamic=*/false);
    if (Service<ICollectionsService>()->FeatureEnabled()) {
        Service<ITriggerService>()->CheckTrigger(
            FtueSequences::UNLOCK_COLLECTIONS_FTUE, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
}

void LevelUpPopupContent::SubscribeToEvents() {
    _connections += DomainEvents::RegisterDomainEventHandler<RewardedVideoLoadedAdEvent>(
        [this](auto& e) { _isRewardedVideoLoaded.Set(e.IsLoaded); });
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [this](auto& e) { _isOnline.Set(e.IsReachable(), /*forceSet=*/true); });
    _connections += DomainEvents::RegisterDomainEventHandler<DynamicImpressionEvent>(
        [this](auto& e) { _blockedByDynamicContent |= IsBlockingEvent(e); });
    _connections += DomainEvents::RegisterDomainEventHandler<DynamicCloseEvent>([this](auto& e) {
        if (!IsBlockingEvent(e)) return;
        // Only a close that ends a block moves the popup on. A further close event finds the flag
        // already cleared.
        const bool wasBlocked = std::exchange(_blockedByDynamicContent, false);
        if (wasBlocked) Proceed();
    });
}

void LevelUpPopupContent::Settle() {
    // Without its handlers the popup can't be moved on by an event any more. With the timeout
    // gone, a late answer about boosted rewards sends its boxes to the inbox instead of coming
    // back here.
    _connections.Clear();
    _boostTimeout.Dispose();
    // The exchange empties the list, so no box is sent twice.
    SendPacksToInbox(std::exchange(_unopenedBoxes, {}));  // chests are in the inbox anyway
    // A link may be removing all popups now. The answer is posted, so that the popup below this one doesn't
    // continue before it is removed as well.
    MainThread::Post(
        [answer = std::move(ConfigAs<Config>().Callback)] { answer(LevelUpResult::SUCCESS_EXIT); });
}

// ---- Higher rewards for watching a video ----

static int CoinsIn(const ObservableList<Ref<HarbixRewardModel>>& rewards) {
    int coins = 0;
    for (auto reward : rewards) {
        if (reward->Category() == HarbixCategoryEnum::CURRENCY_COINS) coins += reward->Quantity;
    }
    return coins;
}

void LevelUpPopupContent::CheckRewardedVideoAvailability() {
    Service<IAdsService> ads;
    _canBoostRewardsWithAd.Set(ads->IsRewardedVideoEligible(AdsPlacement::BOOST_LEVEL_UP_REWARDED));
    // If the player isn't eligible, _boostedRewards stays empty. OnContinue takes that as the sign
    // that no video was offered.
    if (!_canBoostRewardsWithAd) return;
    _isRewardedVideoLoaded.Set(ads->IsRewardedVideoLoaded());
    if (_isRewardedVideoLoaded) ReportVideoOffer("IMPRESSION");
    _boostedRewards.AddRange(SumUpRewards(ConfigAs<Config>().Model.BoostedRewards));
    // This is only what the video adds: 150 boosted coins against 100 normal ones give 50.
    _coinsForVideo.Set(CoinsIn(_boostedRewards) - CoinsIn(_rewards));
}

void LevelUpPopupContent::OnWatchAd() {
    if (_isWaiting || _isBusy || !_canBoostRewardsWithAd) return;
    // The button stays usable while no video can be shown, and a press then explains why with a
    // tooltip.
    if (!_isOnline || !_isRewardedVideoLoaded) return _tooltipTrigger.Raise();
    _isWaiting = true;
    ReportVideoOffer("CLICK", "watch_ad");
    // The achievement id is copied now, because the popup may be gone when the video ends.
    Service<IAdsService>()->ShowRewardedVideo(AdsPlacement::BOOST_LEVEL_UP_REWARDED,
        [self = Weak(this), id = ConfigAs<Config>().Model.LevelRewardedAdAchievementId](bool watched) {
            if (watched) {
                // The request is made even without the popup, because the player has watched the
                // video and is due the rewards.
                RequestBoostedRewards(self, id);
            } else if (self) {
                self->Resume();
            }
        });
}

void LevelUpPopupContent::RequestBoostedRewards(Weak<LevelUpPopupContent> popup, int achievementId) {
    if (popup && !popup->_beingDestroyed) {
        // The timeout starts before the request, since its presence tells the answer below that
        // the popup is still waiting.
        popup->_boostTimeout = TickerTimeout(
            ServerTimeoutSeconds, [popup] { popup->ContinueWithoutVideo("LEVEL_UP_VIDEO_DELAYED"_text); });
    }
    Service<ILevelUpService>()->BoostRewards(achievementId, [popup](const auto& rewards) {
        // The inventory is refreshed whether or not the popup is still there to show the rewards.
        Service<ILexaroProfileService>()->RefreshInventory();
        if (popup && popup->_boostTimeout) return popup->OnRewardsBoosted(rewards);
        // The popup has gone on without the answer, or has been removed. So the boxes go to the inbox.
        std::vector<Ref<HarbixRewardModel>> boxes;
        AddBoxes(rewards, boxes);
        SendPacksToInbox(boxes);
    });
}

void LevelUpPopupContent::OnRewardsBoosted(const std::vector<Ref<GrantedRewardDto>>& rewards) {
    // The timeout is stopped first, or it could still report a delay after the answer has come.
    _boostTimeout.Dispose();
    // An empty answer counts as a failure. The player is told so and keeps the normal rewards.
    if (rewards.empty()) return ContinueWithoutVideo("LEVEL_UP_VIDEO_FAILED"_text);
    _canBoostRewardsWithAd.Set(false);
    // From now on FlyUpRewards uses the boosted list. The boxes of the answer are added to those
    // that the level gave.
    _canClaimBoostedRewards.Set(true);
    AddBoxes(rewards, _unopenedBoxes);
    Resume();
}

void LevelUpPopupContent::ContinueWithoutVideo(const LocalizableString& reason) {
    _canBoostRewardsWithAd.Set(false);
    auto notice = Make<MessagePopupContent::Config>();
    notice->localizedMessage = reason;
    Service<IPopupsService>()->OpenPopup(notice);
    Resume();
}

// ---- Collecting the rewards ----

void LevelUpPopupContent::OnContinue() {
    if (_isBusy) return;
    _isBusy.Set(true);
    const bool wasVideoOffered = _boostedRewards.Any();
    if (wasVideoOffered) ReportVideoOffer("CLICK", "collect");
    // While a video or its answer is pending, this goes no further than _isBusy, because Proceed
    // returns as long as _isWaiting is set.
    Proceed();
}

void LevelUpPopupContent::OnSkip() {
    if (_isBusy || _isWaiting) return;
    _isBusy.Set(true);
    // Skipping passes over the fly-ups, the boxes and the trigger after the rewards. Settle sends
    // the unopened boxes to the inbox, so they aren't lost.
    _step = Step::FEATURES;
    Proceed();
}

void LevelUpPopupContent::OnEnabled() {
    // The level is still 0 until ProcessConfig has run. A higher one means that the popup is shown
    // again after something covered it.
    const bool wasCovered = _level > 0;
    if (wasCovered) _confetti->SetActive(false);  // otherwise it would fall again
    if (!_isBusy) return;
    _isOver.Set(true);
    // Proceed does nothing while the popup is inactive, so a popup that was covered during the
    // collection has to be moved on from here.
    After(_closeDelay / 2, [this] { Proceed(); });
}

void LevelUpPopupContent::Proceed() {
    // Events, callbacks and timers all come through this check, and a call at the wrong moment has
    // no effect. Whatever holds the popup up has to call Proceed again when it ends.
    if (!_isBusy || _isWaiting || _blockedByDynamicContent || !IsActiveAndEnabled() || IsBeingClosed()) {
        return;
    }
    switch (_step) {
        case Step::OFFER:
            // The step moves on before the routine starts. If another popup interrupts the
            // fly-ups, the next call goes on with the boxes and doesn't repeat them.
            _step = Step::BOXES;
            Start(FlyUpRewards());
            return;
        case Step::BOXES:
            // The fly-ups are over, or another popup has interrupted them.
            if (_isOnline && !_unopenedBoxes.empty()) return OpenNextBox();
            // The trigger may bring up a popup that sets _blockedByDynamicContent. The call of
            // Proceed below then returns at its check, and the close event resumes at FEATURES. If
            // nothing appears, that call goes on at once.
            _step = Step::FEATURES;
            Service<ITriggerService>()->CheckTrigger(
                Triggers::LevelUpPostRewards, /*callback=*/nullptr, /*allowDynamic=*/false);
            return Proceed();
        case Step::FEATURES: return CheckFeatures();
        case Step::END: return Accept();
    }
}

void LevelUpPopupContent::OpenNextBox() {
    const auto box = _unopenedBoxes.front();
    // The box leaves the list before it is shown, so Settle can't send it to the inbox too. The
    // step stays at BOXES, so the next call opens the following box until none is left or the
    // connection is lost.
    _unopenedBoxes.erase(_unopenedBoxes.begin());
    _isWaiting = true;
    Service<IPrizeBoxService>()->Show("LevelUp", {box}, [self = Weak(this)](const HarbixResponse<>&) {
        if (self) self->Resume();
    });
}

Routine LevelUpPopupContent::FlyUpRewards() {
    co_await NextFrame();  // the list of rewards may still have to create its tiles
    // The count is shared with the callbacks, so it outlives this routine if a fly-up ends late.
    auto flyingRewards = Make<int>(0);
    for (auto reward : _canClaimBoostedRewards ? _boostedRewards : _rewards) {
        // Progress has no fly-up here, and neither does a chest that the inbox hint names. They
        // still take their turn in the delay, which keeps the rhythm of the tiles.
        const bool staysOnPage = reward->Category() == HarbixCategoryEnum::CURRENCY_PROGRESSIONS ||
            (!_waitingChests.Value().Empty() && reward->IsChest());
        if (!staysOnPage) {
            ++*flyingRewards;
            reward->FlyUp([flyingRewards] { --*flyingRewards; });
        }
        co_await Seconds(_flyDelay);
    }
    // A fly-up that is cancelled doesn't call back, so this waits for 3 seconds at most.
    co_await Until([flyingRewards] { return *flyingRewards == 0; }, 3);
    co_await Seconds(_closeDelay);
    Proceed();
}

void LevelUpPopupContent::CheckFeatures() {
    Service<ILevelUpService> levels;
    // Only the popup of the feature that is queued last opens. That is the one of the first reward.
    for (auto& reward : ConfigAs<Config>().Model.Rewards | std::views::reverse) {
        levels->TryQueueFeatureUnlock(reward->CommodityKey);
    }
    // The step is set before the request, so that the answer finds the popup at END and can close
    // it.
    _step = Step::END;
    _isWaiting = true;
    levels->PostFeature([self = Weak(this)](bool navigated) {
        if (!self) return;
        if (navigated) {
            // The popup is removed when the player goes to another place, so it has nothing more to do.
            self->ConfigAs<Config>().Callback(LevelUpResult::SUCCESS_NAVIGATE);
        } else {
            self->Resume();
        }
    });
}

}
