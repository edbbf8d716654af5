#include "metagame/prize_boxes/prize_box_popup.h"

#include "base/awaited.h"
#include "base/culture.h"
#include "education/api/onboarding_service.h"
#include "engine/clip.h"
#include "engine/particles.h"
#include "engine/parts.h"
#include "framework/assets/api/audio_service.h"
#include "framework/binders/auto_scroll.h"
#include "framework/binders/tweener.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/reward_sums.h"
#include "metagame/api/triggers.h"
#include "metagame/api/vanity_models.h"
#include "metagame/prize_boxes/video_offer.h"
#include "metagame/rewards/fly_ups.h"
#include "metagame/rewards/reward_views.h"

namespace Lexaro {

static constexpr int FewSparks = 30;
static constexpr int ManySparks = 90;

static void PlaySound(const char* name) {
    Service<IAudioService>()->PlayCachedSound(name);
}

PrizeBoxPopup::Config::Config(Ref<PrizeBoxModel> model, Answer<bool> onClosed)
    : PopupConfig("PrizeBox_Popup", "prizebox/shared.ab"),
      Model(std::move(model)),
      OnClosed(std::move(onClosed)) {
    gameTrigger = Triggers::EnterChest;
    PopupContentAnalyticsModel = Make<::Harbix::PopupContentAnalyticsModel>(
        "prizebox", "prizebox", UIScreenType::Popup, "prizebox", "", "");
}

void PrizeBoxPopup::Describe(PartFields& f) {
    PopupContent::Describe(f);
    PART_FIELDS(f, PrizeBoxPopup, _chest, _holder, _sparks, _prizes, _meter);
}

void PrizeBoxPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _title, _rewardName, _chestTier, _chestBody, _chestLid, _chestOpenLid, _rewardModel,
        _rewardTier, _counterLabel, _capacityLabel, _parentName, _quantityPercent, _hasMax, _hasSiblings,
        _isCelebration, _atCapacity, _isFull, _leagueBanner, _rewardBonus, _isAdsPerk, _isLeaguePerk,
        _leagueName, _leaguesPercent, _leaguesIcon, _siblings, _advert, _offersVideo, _takesClicks, _rewards,
        _moreRewards, _allRewards, _summaryState, _isSkipButtonEnabled, _standsOverChest, _isPresenting,
        _continue, _onSkipClick);
    PopupContent::Fields(binder);
}

void PrizeBoxPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    _model = ConfigAs<Config>().Model;
    _openedAt = Frame::RealNow();
    _title.Set(_model->CommodityKey.Empty() ? "PRIZEBOX_REWARDS"_text.Localize()
                                            : CommodityName(_model->CommodityKey, 1));
    _chestTier.Set(_model->Tier);
    _leagueBanner.Set(_model->LeagueBanner);
    _leagueName.Set(_model->LeagueName);
    _leaguesPercent.Set(_model->LeagueBonus);
    _leaguesIcon.Set(_model->LeagueIcon);
    _isChestOpen = _model->Tier == PrizeBoxTiers::Tier_0;
    if (!_isChestOpen) {
        _chestBody.Set(Make<AssetConfig>("Body", _model->Archive));
        _chestLid.Set(Make<AssetConfig>("Lid", _model->Archive));
        _chestOpenLid.Set(Make<AssetConfig>("OpenLid", _model->Archive));
        _standsOverChest.Set(true);
    }
    _isSkipButtonEnabled.Set(Settings::PrizeBoxSkipButtonEnabled());
    if (!_isChestOpen) Track(/*flowOrder=*/1, "reward_init_screen", UIInteractionType::Load, "screen");
    OnEnabled();
    DomainEvents::Raise(PrizeBoxPopupOpenedEvent{});
}

// Starts the sequence of the chest and its rewards. If another popup covers this one, the sequence ends. It
// goes on with the next reward when that popup has gone.
void PrizeBoxPopup::OnEnabled() {
    if (_model && !_sequence.IsRunning() && IsActiveAndEnabled()) _sequence = Start(RunSequence());
}

// ---- The sequence ----

Routine PrizeBoxPopup::RunSequence() {
    co_await NextFrame();
    if (!_isChestOpen) co_await OpenChest();
    do {
        // A video has brought more rewards. They come out, too, and the summary then shows all.
        if (_summaryState && HasMoreRewards()) {
            _title.Set("PRIZEBOX_REWARDS"_text.Localize());
            _offersVideo.Set(false);
            _takesClicks.Set(false);
            _summaryState.Set(false);
            _standsOverChest.Set(_model->Tier != PrizeBoxTiers::Tier_0);
            Track(/*flowOrder=*/1, "reward_init_screen", UIInteractionType::Load, "screen");
        }
        LayOutCards();
        co_await NextFrame();  // until then, the cards have no places
        while (HasMoreRewards()) co_await BringOutReward(_model->Rewards[_rewardIndex]);
        if (!_summaryState) ShowSummary();
        co_await OfferVideo();
    } while (HasMoreRewards());
}

// Lays out one card for each commodity. A card has its place from the beginning, but is invisible (its scale
// is 0) until its reward comes out.
void PrizeBoxPopup::LayOutCards() {
    constexpr size_t MIN_FIT = 3;         // cards that fit side by side even into a narrow window
    constexpr size_t MIN_FOR_SCROLL = 7;  // with fewer cards, they shrink instead of scrolling
    constexpr float CARD = 232;           // the width of a card
    const size_t maxColumns = std::max(MIN_FIT, size_t(Service<IDisplayService>()->Width() / CARD));
    const auto rewards = _model->Summary();
    const size_t count = rewards.size();
    const size_t firstRowCount = count <= MIN_FIT ? count : (count + 1) / 2;  // cards in the first row
    const bool scrolls = count >= MIN_FOR_SCROLL && firstRowCount > maxColumns;
    if (_standsOverChest) _leagueBanner.Set(false);  // the cards need its place
    for (auto* list : {&_rewards, &_moreRewards, &_allRewards}) list->Clear();
    for (size_t i = 0; i < count; ++i) {
        auto& row = i < firstRowCount ? _rewards : _moreRewards;
        auto& list = scrolls ? _allRewards : row;
        list.Add(rewards[i]);
    }
    const float scale = scrolls ? 1 : float(maxColumns) / float(std::max(firstRowCount, maxColumns));
    _prizes->Place().scale = Vec3{scale, scale, 1};
    // Several rewards may share a card. It is visible if the first of them has come out. The loop goes
    // backwards, so that the first one decides.
    for (size_t i = _model->Rewards.size(); i-- > 0;) {
        if (auto* card = CardOf(*_model->Rewards[i].RewardModel)) {
            card->Place().scale = i < _rewardIndex ? Vec3(1, 1, 1) : Vec3();
        }
    }
    UpdateAmounts();
}

// Each visible card shows how much has come out so far.
void PrizeBoxPopup::UpdateAmounts() {
    const auto shownLines = std::span(_model->Rewards).first(_rewardIndex);
    for (auto& sum : SumUpRewards(shownLines | std::views::transform(&PrizeBoxRewardModel::RewardModel))) {
        if (auto* card = CardOf(*sum)) card->Get<HarbixRewardVM>()->Bind(sum);
    }
}

// Rewards of the same commodity share a card.
Node* PrizeBoxPopup::CardOf(const HarbixRewardModel& reward) const {
    const auto cards = _prizes->GetInChildren<HarbixRewardVM>();
    const auto card =
        std::ranges::find(cards, reward.CommodityKey, [](auto* card) { return card->Model()->CommodityKey; });
    return card == cards.end() ? nullptr : (*card)->node;
}

Routine PrizeBoxPopup::PlayClip(Weak<ClipPlayer> player, Text clip) {
    _hasTapped = false;
    player->PlayNamed(clip);
    co_await Until([this, player] { return _hasTapped || !player->IsPlaying(); });
    // If the player has tapped, this shows the end of the clip.
    if (auto playing = player->CurrentClip()) player->Pose(*playing, playing->length);
    player->Stop();
}

Routine PrizeBoxPopup::OpenChest() {
    PlaySound("chest_drop");
    co_await PlayClip(_chest, "Drop");
    PlaySound("chest_rattle");
    co_await PlayClip(_chest, "Rattle");
    _isChestOpen = true;
}

// Special rewards are first shown by themselves: they fill something, or have more to show than an amount.
static bool IsSpecial(const PrizeBoxRewardModel& reward) {
    return reward.QuantityMax > 0 || reward.IsRare() || reward.Perk != PrizeBoxPerk::NONE ||
        reward.EnableBonus;
}

Routine PrizeBoxPopup::BringOutReward(PrizeBoxRewardModel reward) {
    constexpr float seconds = 0.25f;
    const bool isRare = reward.IsRare();
    if (_model->Tier != PrizeBoxTiers::Tier_0) {
        _counterLabel.Set(int(_model->Rewards.size() - _rewardIndex - 1));
        _chest->PlayNamed("Open");
    }
    _sparks->Emit(isRare ? ManySparks : FewSparks);
    const char* sound = _rewardIndex == 0 ? "chest_open" : "tile_new";
    if (isRare) sound = "match_won";
    PlaySound(sound);
    if (IsSpecial(reward)) co_await PresentReward(reward);
    auto* card = CardOf(*reward.RewardModel);
    if (auto* list = card ? card->GetInParents<ScrollRect>() : nullptr) {
        co_await AutoScrollHelper{list, card->Rect()}.AutoScroll(/*duration=*/0.15f);
    }
    ++_rewardIndex;
    UpdateAmounts();
    if (card) {
        card->GetOrAdd<Tweener>().Tween(seconds).SetEquation(EquationEnum::BackEaseOut).ScaleTo(1);
        FlyUp(*reward.RewardModel, card->Place().WorldPosition());
    }
    // From a chest, the summary moves the cards into the middle. Before that, the last amount rises.
    const bool isLastAmount = !HasMoreRewards() && _standsOverChest && reward.RewardModel->IsCurrency();
    co_await WaitForTap(isLastAmount ? 3 * seconds : seconds);
}

// Lets all remaining rewards fly up together. Their cards are about to move into the middle of the popup.
Routine PrizeBoxPopup::BringOutRest() {
    LayOutCards();
    co_await NextFrame();  // until then, the cards have no places
    if (auto* list = _prizes->GetInParents<ScrollRect>()) list->SetNormalizedY(1);
    const Vec3 move = node->Place().WorldPosition() - _prizes->Place().WorldPosition();
    // Rewards that share a card fly up as one amount.
    const auto rest = std::span(_model->Rewards).subspan(_rewardIndex);
    for (auto& sum : SumUpRewards(rest | std::views::transform(&PrizeBoxRewardModel::RewardModel))) {
        if (auto* card = CardOf(*sum)) FlyUp(*sum, card->Place().WorldPosition() + move, /*delay=*/0.2f);
    }
    _rewardIndex = _model->Rewards.size();
    co_await RunSequence();
}

Routine PrizeBoxPopup::WaitForTap(float seconds) {
    _hasTapped = false;
    co_await Until([this] { return _hasTapped; }, seconds);
}

void PrizeBoxPopup::FlyUp(const HarbixRewardModel& reward, Vec3 from, float delay) {
    Service<IRewardService>()->FlyUp({.CommodityKeys{reward.CommodityKey},
        .Counts{reward.Quantity},
        .Source = from,
        .Delay = delay,
        .Stationary = IHarbixCommodityService::IsStationary(reward.CommodityKey)});
}

Routine PrizeBoxPopup::PresentReward(PrizeBoxRewardModel reward) {
    if (reward.Parent && reward.QuantityStart == 0) {
        reward.Parent->IsNew = true;
        reward.Parent->RaiseChange();
    }
    _rewardModel.Set(reward.RewardModel);
    _rewardName.Set(CommodityName(reward.RewardModel->CommodityKey, reward.RewardModel->Quantity));
    _rewardTier.Set(reward.RewardTier);
    _rewardBonus.Set(reward.EnableBonus);
    _isAdsPerk.Set(reward.Perk == PrizeBoxPerk::VIDEO);
    _isLeaguePerk.Set(reward.Perk == PrizeBoxPerk::LEAGUE);
    ShowProgress(reward, reward.QuantityStart);
    _isPresenting.Set(true);
    co_await PlayClip(_holder, "Reveal");
    co_await FillMeter(reward);
    co_await WaitForTap(0.5f);
    _isPresenting.Set(false);
    co_await PlayClip(_holder, "Transfer");
    _rewardTier.Set(PrizeBoxItemTiers::NONE);
}

namespace {

// A fly-up that is destroyed together with this object.
struct ScopedFlyUp {
    Weak<RewardFlyupVM> FlyUp;

    ~ScopedFlyUp() {
        if (FlyUp) FlyUp->node->Destroy();
    }
};

}

// Lets pieces of the reward fly into the meter, which rises with each of them. If the player skips the rest,
// this routine ends. The Swarm then removes the pieces, so that they don't fly over the summary.
Routine PrizeBoxPopup::FillMeter(PrizeBoxRewardModel reward) {
    constexpr int MaxPieces = 10;
    const int added = reward.QuantityEnd - reward.QuantityStart;
    const int pieces = std::min(added, MaxPieces);
    const Awaited<void> landed;
    if (pieces > 0) {
        int landedCount = 0;
        _hasTapped = false;
        const ScopedFlyUp flyUp{&RewardFlyupVM::Launch({
            .Kind = {.CommodityKey = reward.RewardModel->CommodityKey,
                .Prefab = Assets::Load<Template>("globals/commodities/FlyUp")},
            .Quantity = pieces,
            .Source = _holder->Place()->WorldPosition(),
            .CustomTarget = _meter,
            .OnLanded =
                [self = Weak(this), reward, added, pieces, landedCount]() mutable {
                    if (!self) return;
                    ++landedCount;
                    self->ShowQuantity(
                        reward.QuantityStart + added * landedCount / pieces, reward.QuantityMax);
                },
            .OnEnded = landed.Callback(),
        })};
        co_await Until([this, landed] { return _hasTapped || landed.Ready(); });
    }
    ShowProgress(reward, reward.QuantityEnd);
}

void PrizeBoxPopup::ShowQuantity(int quantity, int capacity) {
    _capacityLabel.Set(Format("{0}/{1}", quantity, capacity));
    _quantityPercent.Set(float(quantity) / float(std::max(capacity, 1)));
    _isFull.Set(capacity > 0 && quantity >= capacity);
}

void PrizeBoxPopup::ShowProgress(const PrizeBoxRewardModel& reward, int quantity) {
    ShowQuantity(quantity, reward.QuantityMax);
    _hasMax.Set(reward.QuantityMax > 0);
    _atCapacity.Set(_isFull && !reward.Parent);
    _parentName.Set(reward.Parent ? reward.Parent->Name : "");
    _hasSiblings.Set(reward.Parent != nullptr);
    _siblings.Clear();
    _siblings.AddRange(reward.Siblings);
    _isCelebration.Set(
        _isFull && reward.Parent && reward.CompletionState() == PrizeBoxCompletionStates::COMPLETING);
    if (_isCelebration) {
        _sparks->Emit(ManySparks);
        PlaySound("match_won");
    }
}

// Offers the video, if there is one, and waits until the offer has ended. The summary's buttons only react
// after a moment, because the player may still be tapping for the next reward.
Routine PrizeBoxPopup::OfferVideo() {
    const auto offer = _model->AdvertismentModel;
    _offersVideo.Set(offer->IsPending());
    if (offer->State == PrizeBoxAdvertismentState::ADVERT_INIT) {
        offer->ChangeState(PrizeBoxAdvertismentState::ADVERT_IDLE);
        _advert.Set(offer);
    }
    co_await Seconds(0.4);
    _takesClicks.Set(true);
    co_await Until([offer] { return !offer->IsPending(); });  // if a video fails, the offer remains
    _offersVideo.Set(false);
}

void PrizeBoxPopup::SkipButton() {
    if (_summaryState) return;
    if (_isChestOpen && !HasMoreRewards()) return OnContinue();  // the summary is about to follow
    Track(/*flowOrder=*/2, "reward_init_screen", UIInteractionType::Tap, "skip_button");
    _sequence.Stop();
    _isChestOpen = true;
    _sequence = Start(BringOutRest());
}

void PrizeBoxPopup::ShowSummary() {
    _isPresenting.Set(false);
    _standsOverChest.Set(false);
    _summaryState.Set(true);
    const auto duration = TimeSpan::FromSeconds(Frame::RealNow() - _openedAt);
    Track(/*flowOrder=*/3, "reward_summary_screen", UIInteractionType::Load, "screen",
        FormatInvariant("sequence_duration: {0:00}:{1:00}:{2:00}.{3:00}", duration.Hours(),
            duration.Minutes(), duration.Seconds(), duration.Milliseconds() / 10));
    const bool hasGems = std::ranges::any_of(_model->Rewards,
        [](auto& line) { return line.RewardModel->RewardType() == PrizeBoxRewardType::GEM; });
    if (hasGems && Service<ILexaroOnboardingService>()->ShowGemsTutorialOnFirstGemsReceived()) {
        Service<ITriggerService>()->CheckTrigger(
            FtueSequences::ONBOARDING_GEMS_FIRST_OBTAINED, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
}

// ---- The end ----

void PrizeBoxPopup::Accept() {
    auto& offer = *_model->AdvertismentModel;
    // While the video plays, the popup stays open: it is going to show what the video brings.
    if (offer.State == PrizeBoxAdvertismentState::ADVERT_PLAY) return;
    PrizeBoxAdvertVM::Reject(offer);
    PopupContent::Accept();
}

void PrizeBoxPopup::Cancel() {
    if (!_summaryState) {
        SkipButton();
    } else if (_takesClicks) {
        Accept();
    }
}

void PrizeBoxPopup::OnClose() {
    PopupContent::OnClose();
    // The player has now seen the new tiles.
    for (auto& line : _model->Rewards) {
        if (!line.Parent || !line.Parent->IsNew) continue;
        line.Parent->IsNew = false;
        line.Parent->RaiseChange();
    }
    ConfigAs<Config>().OnClosed(true);
    Service<ITriggerService>()->CheckTrigger(Triggers::ExitChest);
}

void PrizeBoxPopup::OnDestroyed() {
    if (popupConfig) ConfigAs<Config>().OnClosed(false);  // has no effect after OnClose
    PopupContent::OnDestroyed();
}

void PrizeBoxPopup::Track(int flowOrder, Text screen, Text interaction, Text object, Text content) {
    if (!_isSkipButtonEnabled) return;
    UIAnalyticsModel event;
    Service<IScreenContextService>()->FillInScreens(event);
    event.ScreenName = std::move(screen);
    event.ScreenType = UIScreenType::Screen;
    event.ScreenCategory = "reward";
    event.InteractionType = std::move(interaction);
    event.InteractionObject = std::move(object);
    event.InteractionObjectCategory = UIInteractionObjectCategory::Display;
    event.FlowName = _model->AdvertismentModel->IsRewardedVideoFlowActive ? "reward_rv_sequence_skip"
                                                                          : "reward_regular_sequence_skip";
    event.FlowOrder = flowOrder;
    event.ScreenContent = std::move(content);
    analyticsModule.Publish(event);
}

}
