/*
 * Fills the daily chest button, the popup with the day's chests and the entries of that popup from
 * the model of the chest service. The view models copy what they need into observables whenever
 * the model changes. The button turns the chest's state, its lock and the network into one
 * animation state, and that state also decides what a tap does: unlock by ad, open the popup or
 * collect. The popup chooses and sorts the chests and makes a DailyPointChestInfoModel for each
 * one it shows.
 */
#include "metagame/challenges/chest_views.h"

#include "app/api/triggers.h"
#include "app/lobby/api/lobby_events.h"
#include "base/culture.h"
#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/api/board_events.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/triggers.h"
#include "modes/api/daily_puzzle_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

using States = DailyPointChestStates;

static Ref<AssetConfig> IconOf(const ChallengeModel& chest) {
    auto prize = chest.FirstPrize();
    return prize ? Service<ICommodityIconService>()->GetRewardSprite(prize->CommodityKey, prize->Quantity)
                 : nullptr;
}

// A player who has solved the daily puzzle gets one of the day's chests twice. Returns its index, or -1.
static int DoubledChestIndex() {
    // The puzzle service may not exist, and its index counts only while the puzzle is ready and
    // the extra chest is available. Callers must therefore cope with -1.
    auto puzzle = CommonServiceFactory::GetServiceIfExists<IDailyPuzzleService>();
    return puzzle && puzzle->IsReadyAndEnabled() && puzzle->IsDPCAvailable() ? puzzle->ExtraDPCIndex() : -1;
}

static bool HasMedals(const ChallengeModel& chest) {
    Service<ILexaroMastersService> masters;
    // Until the masters service is ready, the answer is false, so the mark can appear with a later
    // update.
    return masters->IsReady() && chest.FirstPrize() &&
        masters->HasPrizeBoxLexaroMasterCurrencyReward(chest.FirstPrize()->CommodityKey);
}

// ---- The button ----

void DailyPointChestVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPointChestVM, IsLobby);
}

void DailyPointChestVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _animationState, _resetTime, _progress, _meterLabel, _icon, _locked,
        _loaded, _proactiveHintAllowed, _isOffline, _isBusy, _tappedWhileProcessing, _chestUpdated,
        _onAutoCollect, _onChestUpdatedInLivePVP, _isDoubled, _showLexaroMasterCurrency, _clickAction);
    ViewModel::Fields(binder);
}

void DailyPointChestVM::OnStarted() {
    Bind(_chests->Model);
    // The network and the daily puzzle aren't part of the bound model, so their events have to
    // start the update themselves.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto&) { OnModelUpdate(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<DailyPuzzleDataUpdated>([this](auto&) { OnModelUpdate(); });
    // Only the button outside the lobby follows the board: it is reset when a board unloads and
    // plays its intro when the next one has loaded.
    if (IsLobby) return;
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>([this](auto& event) {
        if (event.IsUnloading()) _animationState.Set(Animation::NotSet);
        if (event.IsLoadingFinished()) {
            _animationState.Set(AnimationState(/*isIntro=*/true), /*forceSet=*/true);
        }
    });
}

// Reads _locked and _isOffline, so these must be set first. The intro matters only while the chest
// is online: a locked chest then gives IntroLocked or IdleLocked, but WatchToUnlock in both cases
// if ads are enabled.
DailyPointChestAnimationStates DailyPointChestVM::AnimationState(bool isIntro) const {
    using enum DailyPointChestAnimationStates;
    auto chooseByLock = [&](Animation locked, Animation unlocked) {
        if (!_locked.Value()) return unlocked;
        return _chests->DPCAdsEnabled() ? WatchToUnlock : locked;
    };
    switch (Model()->ChestState) {
        case States::Online:
            return isIntro ? chooseByLock(IntroLocked, Intro) : chooseByLock(IdleLocked, Idle);
        case States::Offline: return Sleeping;
        case States::ReadyToCollect:
            // Progress that only this device knows of can't be collected yet. The chest shows that
            // it is processing until the server has confirmed it.
            if (!Model()->CurrentChallenge->UpdatedLocally) {
                return chooseByLock(ReadyToCollectLocked, ReadyToCollect);
            }
            return _isOffline.Value() ? ProcessingOffline : Processing;
        default: return NotSet;
    }
}

void DailyPointChestVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    // Read before the new value is set, because the signals at the end are raised only if the
    // progress has changed.
    const float previousProgress = _progress.Value();
    _state.Set(Model()->ChestState);
    _resetTime.Set(Model()->ResetTime);
    _isOffline.Set(!NetworkHealthHelper::IsInternetReachable());
    auto chest = Model()->ShownChallenge();
    _loaded.Set(chest != nullptr);
    // Without a chest, the last progress, label, lock and icon stay as they are, and _loaded is
    // false.
    if (chest) {
        // A claimed chest shows a full meter whatever its percentage, and below it never counts as
        // locked.
        _progress.Set(chest->Claimed ? 1 : chest->GetMeterPercent());
        _meterLabel.Set(chest->GetMeterLabel());
        _locked.Set(chest->Locked && !chest->Claimed);
        _icon.Set(IconOf(*chest));
    }
    // CurrentChallenge isn't an object from the list of the day's chests, so the chests are compared by id.
    _isDoubled.Set(Model()->IsCurrentChallenge(DoubledChestIndex()));
    _showLexaroMasterCurrency.Set(Model()->CurrentChallenge && HasMedals(*Model()->CurrentChallenge));
    _proactiveHintAllowed.Set(!_locked.Value());
    _animationState.Set(AnimationState(/*isIntro=*/false));

    const bool isLive = Service<ILivePVPService>()->IsConnected();
    if (_progress.Value() != previousProgress) _chestUpdated.Raise();
    if (_progress.Value() != previousProgress && isLive) _onChestUpdatedInLivePVP.Raise();
    // Raised on every update in this state during a live match, not just on the first one. A
    // locked chest has another animation state, so it isn't collected this way.
    if (_animationState.Value() == Animation::ReadyToCollect && isLive) _onAutoCollect.Raise();
}

void DailyPointChestVM::OnClick() {
    Service<IPopupsService> popups;
    if (_isBusy.Value() || popups->IsPopupOpen() || popups->IsLoadingAnyPopup()) return;
    if (!NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
    // The set is forced so that a second tap during processing is announced too, although the
    // value is still true.
    _tappedWhileProcessing.Set(_animationState.Value() == Animation::Processing, /*forceSet=*/true);
    if (_tappedWhileProcessing.Value()) return;
    if (_animationState.Value() == Animation::WatchToUnlock) {
        return _chests->UnlockChallengeViaAd(Model()->ShownChallenge()->ChallengeId(), nullptr);
    }
    DomainEvents::Raise(AlertSpotClickedEvent{"DPC", Triggers::EventAlertSpotRight});
    // A tap collects directly only if the chest is ready. Otherwise it opens the popup, which
    // shows the progress.
    if (!_chests->IsReadyToCollect()) {
        return Service<INavigationService>()->Navigate(NavigationViews::POPUP_DAILY_CHEST);
    }

    // A model update may replace the animation while the request is running, so it is _isBusy that
    // keeps further taps out.
    _isBusy.Set(true);
    _animationState.Set(Animation::Processing);
    // The button may be gone when the answer comes, so it is held weakly. The result isn't needed,
    // because OnCollected reads the model again and so replaces the Processing state after a
    // failure too.
    _chests->Collect([self = Weak(this)](bool) {
        if (self) self->OnCollected();
    });
}

void DailyPointChestVM::OnCollected() {
    _isBusy.Set(false);
    OnModelUpdate();
}

// ---- A chest in the popup ----

void DailyPointChestInfoVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _locked, _claimed, _isCurrent, _isDoubled, _showLexaroMasterCurrency, _goal, _icon,
        _showInfo);
    ViewModel::Fields(binder);
}

void DailyPointChestInfoVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    const ChallengeModel& chest = *Model()->Chest;
    _locked.Set(chest.Locked && !chest.Claimed);
    _claimed.Set(chest.Claimed);
    _isCurrent.Set(Model()->IsCurrent);
    _goal.Set(Format("{0:N0}", chest.ProgressGoal()));
    _icon.Set(IconOf(chest));
    auto& chests = Service<IDailyPointChestService>()->Model->AvailableChallenges;
    const int doubledIndex = DoubledChestIndex();
    // The index refers to the service's full list, not to the popup's sorted entries: 2 means the
    // third chest there, wherever it is shown. Refresh takes the chests from that same list, so
    // here the objects can be compared directly.
    _isDoubled.Set(doubledIndex >= 0 && doubledIndex < std::ssize(chests) &&
        chests[size_t(doubledIndex)] == Model()->Chest);
    _showLexaroMasterCurrency.Set(HasMedals(chest));
}

void DailyPointChestInfoVM::ShowInfo() {
    // Only a prize that is itself a chest has contents to disclose; for other prizes a tap does
    // nothing.
    if (auto prize = Model()->Chest->FirstPrize(); prize->IsChest()) {
        Service<IPrizeBoxService>()->ShowDisclosure(prize);
    }
}

// ---- The popup ----

void DailyPointChestInfoPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _resetTime, _meterPercent, _meterLabel, _meterFilled, _hasFtueChest,
        _hasChallengeAssigned, _canWatchAd, _models, _onClickAd, _hasSocialTile, _showSocialButterfly);
    PopupContent::Fields(binder);
}

void DailyPointChestInfoPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    _modelConnection = _chests->Model->OnChange([this] { Refresh(); });
    // The connection above reports later changes, so the first content has to be filled in here.
    Refresh();
    if (_chests->IsReadyToCollect()) acceptButtonLocalizationKey = "QUEST_COLLECT";
    if (auto chest = _chests->CurrentChallenge(); chest && chest->Locked) {
        Service<ITriggerService>()->CheckTrigger(Triggers::EnterLockedDailyChestPopup);
    }
}

void DailyPointChestInfoPopupContent::Refresh() {
    const DailyPointChestModel& model = *_chests->Model;
    _state.Set(model.ChestState);
    _resetTime.Set(model.ResetTime);
    _hasChallengeAssigned.Set(model.CurrentChallenge != nullptr);
    // An ad is offered only for a current chest that is locked, and only while such ads are
    // enabled. OnClickAd relies on this value before it uses the current chest.
    _canWatchAd.Set(model.CurrentChallenge && model.CurrentChallenge->Locked && _chests->DPCAdsEnabled());
    _hasSocialTile.Set(Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::SOCIAL_SUBSCRIPTION));
    if (auto shown = model.ShownChallenge()) {
        _meterPercent.Set(shown->GetMeterPercent());
        _meterLabel.Set(shown->GetMeterLabel());
        _meterFilled.Set(shown->IsComplete());
    }

    // New players have a first chest. Until they have claimed it, the popup shows no other chest.
    auto chests = model.AvailableChallenges;
    _hasFtueChest.Set(
        std::ranges::any_of(chests, [](auto& chest) { return chest->IsFtueChest() && !chest->Claimed; }));
    // While a first chest is unclaimed, only first chests stay; after that, only the others do.
    // Chests without rewards are dropped in both cases.
    std::erase_if(chests, [&](auto& chest) {
        return chest->IsFtueChest() != _hasFtueChest.Value() || chest->Dto->Rewards.empty();
    });
    // Sorts by tier and then by goal: (tier 2, 100), (tier 1, 500), (tier 1, 200) becomes (1,
    // 200), (1, 500), (2, 100).
    std::ranges::stable_sort(
        chests, {}, [](auto& chest) { return std::pair(chest->Dto->Tier, chest->ProgressGoal()); });
    // Cut after sorting, so the highest tiers and goals drop out. The minimum keeps resize from
    // adding null chests to a short list.
    chests.resize(std::min(chests.size(), ROWS));
    _models.Clear();
    for (auto& chest : chests) {
        auto info = Make<DailyPointChestInfoModel>();
        info->Chest = chest;
        info->IsCurrent =
            model.CurrentChallenge && model.CurrentChallenge->ChallengeId() == chest->ChallengeId();
        _models.Add(info);
    }
}

void DailyPointChestInfoPopupContent::OnOutroAfterAcceptComplete() {
    // Checked again, because the chest may have changed since the popup opened. If its progress
    // isn't confirmed by the server yet, accepting only closes the popup.
    if (_chests->IsReadyToCollect() && !_chests->CurrentChallenge()->UpdatedLocally) {
        _chests->Collect(nullptr);
    }
}

void DailyPointChestInfoPopupContent::OnClickAd() {
    if (!_canWatchAd.Value()) return;
    _chests->UnlockChallengeViaAd(
        _chests->CurrentChallenge()->ChallengeId(), [self = Weak(this)](bool unlocked) {
            // The popup closes only if the chest was unlocked; otherwise it stays open for another
            // try. It may already be gone when the answer comes, so it is held weakly.
            if (self && unlocked) self->Cancel();
        });
}

void DailyPointChestInfoPopupContent::ShowSocialButterfly() {
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_SOCIAL_VIP, "ENTER_DAILY_CHEST_POPUP");
}

}
