// The popups with results: the summary after a round, and the final standings and prizes of a room.
#include "base/awaited.h"
#include "engine/player_attention.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/mode_popups.h"
#include "modes/arenas/arena_service.h"
#include "modes/arenas/popups.h"
#include "modes/arenas/register.h"
#include "modes/arenas/star_meter.h"
#include "modes/shared/motion.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/services/inventory_service.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/classic_stats.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

enum class ArenaSummaryButtonStates : int32_t {
    FREE = 0,
    BUY = 1,
    CONTINUE = 2,
    GAME_EXPIRED = 3,
    VIDEO_ADS = 4
};
ENUM_NAMES(ArenaSummaryButtonStates, FREE, BUY, CONTINUE, GAME_EXPIRED, VIDEO_ADS)

namespace {

using enum EquationEnum;

constexpr int PodiumPlaces = 3;

// What a finished round has brought: its score by source, its words, and the prizes of its stars.
struct ArenaSummaryModel {
    explicit ArenaSummaryModel(const GameDetailDto& game) : StarMeter(Make<ArenaStarMeterModel>(game)) {
        for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions) {
            if (auto stars = action.As<ThresholdRewardAction>()) {
                MeterBonus += action->Score();
                AddPrizes(*stars);
            } else if (action.Is<CompleteTurnActionBase>()) {
                BaseScore += action->Score();
            } else {
                UniqueWordBonus += action->Score();
            }
            if (auto submit = action.As<WordSubmitAction>(); submit && submit->PlayedWord) {
                Words.insert(submit->PlayedWord->Word);
            }
        }
        for (auto& reward : GrantedRewards) {
            if (reward->PrizeBoxId.Empty()) WonCurrencies[reward->CommodityKey] += reward->Quantity;
        }
    }

    void AddPrizes(const ThresholdRewardAction& stars) {
        for (auto& line : stars.Rewards) {
            std::ranges::move(
                HarbixRewardModel::Parse(line->CommodityKey, line->Quantity, line->CommodityInstanceIds),
                std::back_inserter(GrantedRewards));
        }
    }

    // The word with the highest score, and that score. Of equal ones, the last one played counts. Null and 0
    // if no word was played.
    static std::pair<Ref<StatWord>, int> BestWordOf(const GameDetailDto& game) {
        const GameLocale locale = game.GameLocale().value_or(GameLocale::English_US);
        std::pair<Ref<StatWord>, int> best;
        auto consider = [&](const auto& action, int score) {
            if (score > best.second) best = {ToStatWordPlay(action, locale)->HighestWord(), score};
        };
        for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions | std::views::reverse) {
            if (auto submit = action.As<WordSubmitAction>(); submit && submit->PlayedWord) {
                consider(*submit, submit->PlayedWord->Score);
            }
            if (auto play = action.As<PlayTilesAction>(); play && !play->WordsPlayed.empty()) {
                consider(*play, play->Score());
            }
        }
        return best;
    }

    Ref<ArenaStarMeterModel> StarMeter;
    int BaseScore = 0, UniqueWordBonus = 0, MeterBonus = 0;
    std::set<Text> Words;
    // Empty until the server has processed the end of the round.
    std::vector<Ref<HarbixRewardModel>> GrantedRewards;
    OrderedMap<Text, int> WonCurrencies;  // what flies to the currency counters: quantities by commodity key
};

void TrackAdvert() {
    ScreenInteractionEvent seen;
    seen.ScreenName = "arena";
    seen.EntityName = "arena_match_summary";
    seen.InteractionCategory = "interstitial";
    seen.InteractionType = EnumName(InteractionType::IMPRESSION);
    Service<IDataEventService>()->Publish(seen);
}

// The origin of a room's chests, as analytics names it.
const char* PrizeOriginOf(LexaroArenaModel::ArenaTypes type) {
    using enum LexaroArenaModel::ArenaTypes;
    switch (type) {
        case LEXARO: return "ArenaRush";
        case RARADID: return "ArenaRaradid";
        default: return "ArenaDaroRedi";
    }
}

// Counts up the score of a round in stages. A tap skips the rest of the current stage.
class ArenaSummaryPopup final : public ArenaPopupContent {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, ArenaSummaryPopup, _meter, _logoNode, _bestWordNode, _scoreNode, _baseRow, _uniqueRow,
            _starRow, _end);
    }

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& room = *Summary().Arena;
        _model.emplace(*Summary().Game);
        ShowRoom(room);
        HoldCounters();
        // The inventory was refreshed at the end of the round, so it already includes the prizes.
        HidePrizesInCounters();
        _inventoryUpdated = DomainEvents::RegisterDomainEventHandler<InventoryUpdatedEvent>(
            [this](auto&) { _isInventoryNew = true; });
        Service<ILexaroProfileService>()->RefreshInventory();
        _meter->Bind(_model->StarMeter);
        _baseScore.Set(_model->BaseScore);
        const auto [best, points] = ArenaSummaryModel::BestWordOf(*Summary().Game);
        if (best) _bestWord.AddRange(best->Letters);
        _bestWordScore.Set(points);
        const auto& stars = _model->StarMeter->Prizes;
        const bool lacksFirstStar = !stars.empty() && _model->StarMeter->Score < stars[0]->ScoreThreshold;
        _firstStar.Set(lacksFirstStar ? stars[0]->ScoreThreshold : 0);
        _expireTime.Set(room.ExpiresOn.value_or(DateTime()));
        _uniqueWordBonus.Set(_model->UniqueWordBonus);
        _wordCount.Set(int(_model->Words.size()));
        _meterBonus.Set(_model->MeterBonus);
        _recordScore.Set(room.Points);
        _addsUp.Set(room.UpdateRule == LeaderboardUpdateRule::CUMULATIVE);
        for (auto& part : {_bestWordNode, _end}) part->SetActive(false);
        // The rows are invisible until their points are counted, but keep their place in the layout.
        for (auto [row, points] : {std::pair{_baseRow, _model->BaseScore},
                 {_uniqueRow, _model->UniqueWordBonus}, {_starRow, _model->MeterBonus}}) {
            row->SetActive(points > 0);
            SetOpacity(*row, 0);
        }
    }

    void OnIntroComplete() override {
        _isCounting = true;
        Start(CountUp());
    }

    // If another popup has interrupted the counting, it starts again from 0.
    void OnEnabled() override {
        ArenaPopupContent::OnEnabled();
        _isOver.Set(_isLeaving);
        if (!_isCounting) return;
        _score.Set(0);
        Start(CountUp());
    }

    void Cancel() override {
        if (_end->ActiveSelf()) {
            Leave(/*playsAgain=*/false);
        } else {
            _isSkipped = true;
        }
    }

    void Settle() override {
        // The popup wasn't closed by its own buttons: a link, for example, has led the player elsewhere.
        if (!_isClosedByButton) Summary().OnRemoved();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _score, _baseScore, _bestWord, _bestWordScore, _firstStar, _tickets,
            _expireTime, _uniqueWordBonus, _wordCount, _meterBonus, _rank, _isRankProvisional, _recordScore,
            _addsUp, _isOver, _buttonState, _buyCost, _skipAction, _buyAction);
        ArenaPopupContent::Fields(binder);
    }

    const ArenaSummary& Summary() const { return ConfigAs<ArenaSummaryConfig>().Summary; }

    // If the room is settled while this popup is open, the final rank comes with the next list of rooms. The
    // popup keeps it, because the room leaves the list when its prizes are collected on another device.
    void ShowRank() {
        auto& room = *Summary().Arena;
        const auto listed = room.IsRankProvisional() ? TheArenas()->GetRoomByID(room.RoomId) : nullptr;
        if (listed && !listed->IsRankProvisional()) {
            room.Rank = listed->Rank;
            room.LockEntry = true;
        }
        _rank.Set(Summary().InternetAvailable && room.HasRank ? room.Rank : 0);
        _isRankProvisional.Set(room.IsRankProvisional());
    }

    // Calls `pose` each frame with the progress, from 0 to 1.
    Routine PlayStage(float seconds, Function<void(float)> pose) {
        for (float time = 0; time < seconds && !_isSkipped; time += Frame::Delta()) {
            pose(TweenEquation::Evaluate(SineEaseInOut, time / seconds));
            co_await NextFrame();
        }
        pose(1);
        _isSkipped = false;
    }
    Routine Pause(float seconds) {
        return PlayStage(seconds, [](float) {});
    }

    static Routine Reveal(Weak<Node> part) {
        part->SetActive(true);
        return Animate(0.25f, BackEaseOut, [part](float t) {
            SetScale(*part, 0.8f + 0.2f * t);
            SetOpacity(*part, t);
        });
    }

    Routine AddPoints(Weak<Node> row, int points, float seconds) {
        if (points <= 0) co_return;
        Start(Reveal(row));
        co_await PlayStage(seconds, [this, points, from = _score.Value()](float t) {
            _score.Set(from + RoundToInt(float(points) * t));
        });
        PlayNamedSound("lexaro_endgame_tilepoint_transfer");
        Start(Bump(_scoreNode, 0.15f));
        co_await Pause(0.25f);
    }

    Routine CountUp() {
        co_await AddPoints(_baseRow, _model->BaseScore, 0.9f);
        if (_bestWord.Any()) {
            SetOpacity(*_logoNode, 0);
            co_await Reveal(_bestWordNode);
            co_await Pause(0.6f);
        }
        co_await AddPoints(_uniqueRow, _model->UniqueWordBonus, 0.5f);
        co_await PlayStage(
            1.2f, [this](float t) { _meter->ShowScore(RoundToInt(float(_model->StarMeter->Score) * t)); });
        co_await AddPoints(_starRow, _model->MeterBonus, 0.6f);

        if (!_havePrizesFlown && !_model->GrantedRewards.empty()) {
            if (!_hasInventory) co_await Until([this] { return _hasInventory; }, InventoryTimeoutSeconds);
            FlyPrizesUp();
            co_await Pause(1.2f);
        }
        // A tap that was meant to skip a stage must not hit one of the buttons that appear now.
        IgnoreHastyClicks(/*wasSkippable=*/true);
        // The popup with the chests opens only after this animation, which it would interrupt.
        co_await Reveal(_end);
        _isCounting = false;
        std::vector<Ref<HarbixRewardModel>> chests;
        std::ranges::copy_if(_model->GrantedRewards, std::back_inserter(chests),
            [](auto& reward) { return !reward->PrizeBoxId.Empty(); });
        Service<IPrizeBoxService>()->Show(PrizeOriginOf(Summary().Arena->GameType), chests, nullptr);
    }

    // Shows the currency counters without the prizes until these fly up.
    void HidePrizesInCounters() {
        Service<IRewardService> counters;
        counters->SetLockState(false);
        counters->SetLockState(true);
        for (auto& [key, quantity] : _model->WonCurrencies) counters->UpdateHeader(key, -quantity);
    }

    void FlyPrizesUp() {
        _havePrizesFlown = true;
        for (auto& [key, quantity] : _model->WonCurrencies) {
            const auto source = _meter->SourceOf(key).Place().WorldPosition();
            Service<IRewardService>()->FlyUp({.CommodityKeys{key}, .Counts{quantity}, .Source = source});
        }
    }

    void OnTick() override {
        if (!_model || _isLeaving) return;
        if (_isInventoryNew && !_havePrizesFlown) {
            _isInventoryNew = false;
            _hasInventory = true;
            HidePrizesInCounters();
        }
        auto& room = *Summary().Arena;
        room.Update(Clock::Instance()->ServerTime());
        ShowRank();
        _tickets.Set(Service<ILexaroProfileService>()->GetInventory("Tickets"));
        auto cost = TheArenas()->GetEntryCost(room);
        if (cost != _buyCost.Value()) _buyCost.Set(cost);
        _buttonState.Set(ButtonState(room, cost));
    }

    ArenaSummaryButtonStates ButtonState(
        const LexaroArenaModel& room, const Ref<HarbixCostModel>& cost) const {
        using enum ArenaSummaryButtonStates;
        if (!room.CanPlay) return GAME_EXPIRED;
        if (!Summary().InternetAvailable) return CONTINUE;
        if (!cost || cost->Quantity < 1) return FREE;
        return cost->IsVideoAds() ? VIDEO_ADS : BUY;
    }

    void Skip() { _isSkipped = true; }
    void Buy() { Leave(/*playsAgain=*/true); }

    // If the player has reached a new level, it is shown first, on top of this popup.
    void Leave(bool playsAgain) {
        if (std::exchange(_isLeaving, true)) return;
        auto onLevelUpShown = [self = Weak(this), playsAgain](LevelUpResult result) {
            if (!self) return;
            if (result == LevelUpResult::SUCCESS_NAVIGATE) {
                // The player goes on to a feature that the new level has unlocked.
                self->DestroyPopup();
            } else if (playsAgain) {
                self->PlayAgain();
            } else {
                self->Close();
            }
        };
        Service<ILevelUpService> levels;
        if (Summary().InternetAvailable && levels->CheckLevelup()) {
            levels->ShowLevelup(onLevelUpShown);
        } else {
            onLevelUpShown(LevelUpResult::NOLEVEL);
        }
    }

    void PlayAgain() {
        Summary().OnBuy([self = Weak(this)](bool entered) {
            if (!self) return;
            self->_isClosedByButton = entered;
            self->_isLeaving = entered;
            if (entered) return self->PopupContent::Accept();
            self->_isOver.Set(false);
        });
    }

    void Close() {
        auto onAdvertClosed = [summary = Summary()](bool wasShown) {
            if (wasShown) TrackAdvert();
            summary.OnClose();
            if (Service<IGameDataService>()->HasPendingAction(summary.Game->GameId)) {
                Service<IPopupsService>()->OpenPopup(ArenaErrorPopup());
            }
        };
        _isClosedByButton = true;
        PopupContent::Cancel();
        Service<IAdsService>()->ShowInterstitial(
            AdsPlacement::TOURNAMENT_ROUND_COMPLETE_INTERSTITIAL, onAdvertClosed);
    }

    Weak<ArenaStarMeterVM> _meter;
    Weak<Node> _logoNode, _bestWordNode, _scoreNode, _baseRow, _uniqueRow, _starRow, _end;
    Observable<int> _score, _baseScore, _uniqueWordBonus, _wordCount, _meterBonus, _recordScore;
    ObservableList<Ref<StatWordLetter>> _bestWord{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<int> _bestWordScore, _tickets;
    Observable<int> _firstStar;  // points that earn the first star; 0 if the player has it
    Observable<DateTime> _expireTime;
    Observable<int> _rank;  // 0 if unknown
    Observable<bool> _isRankProvisional;
    Observable<bool> _addsUp;  // the room adds up the scores of all rounds
    Observable<bool> _isOver;  // the page of a new level has covered the result, which must not appear again
    Observable<ArenaSummaryButtonStates> _buttonState;
    Observable<Ref<HarbixCostModel>> _buyCost;
    Observable<Action<>> _skipAction{{this, &ArenaSummaryPopup::Skip}};
    Observable<Action<>> _buyAction{{this, &ArenaSummaryPopup::Buy}};

    static constexpr double InventoryTimeoutSeconds = 2;

    std::optional<ArenaSummaryModel> _model;
    bool _isCounting = false, _havePrizesFlown = false;
    bool _isInventoryNew = false;  // the server has sent the inventory, but the counters don't show it yet
    bool _hasInventory = false;  // the server has sent the inventory since the popup opened
    Connection _inventoryUpdated;
    bool _isSkipped = false, _isLeaving = false, _isClosedByButton = false;
};

// Shows the final standings of a room, then the player's prizes, which fly up to their counters.
class LexaroArenaRewardPopup final : public ArenaPopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _model = ConfigAs<ArenaRewardConfig>().Model;
        ShowRoom(*_model->Room);
        HoldCounters();
        _rank.Set(_model->GetSelf()->Place);
        _placement.Set(_rank <= PodiumPlaces ? std::max(_rank.Value(), 1) : 0);
        ShowLeague();
        for (auto& row : _model->Rows) row->IsRewardFlow = true;  // no profile opens over the prizes
        _rows.AddRange(_model->Rows);
        _rewards.AddRange(_model->Rewards);
    }

    void OnIntroComplete() override { PlayNamedSound(_rank <= PodiumPlaces ? "match_won" : "validword"); }
    void Cancel() override { DoContinue(); }

private:
    enum SequenceState { LEADER = 0, SUMMARY = 10, COLLECT = 20 };
    static constexpr float FlyDelay = 0.3f, CloseDelay = 1.2f;  // seconds

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rank, _placement, _rows, _rewards, _visualState, _leagueBonusIcon,
            _leagueBonus, _hasLeagueBonus, _isEnded, _expireParams, _continue);
        ArenaPopupContent::Fields(binder);
    }

    // The league's bonus also applies to the stars in chests, so it is shown whatever the prizes are.
    void ShowLeague() {
        const bool hasTrophies = std::ranges::any_of(
            _model->Rewards, [](auto& reward) { return reward->CommodityKey == "LexaroTrophies"; });
        _leagueBonusIcon.Set(Make<AssetConfig>(_model->LeagueIcon));
        _leagueBonus.Set(int(_model->LeageBonus));
        _hasLeagueBonus.Set(_model->LeageBonus > 0);
        _isEnded.Set(_model->Trophies > 0 && !hasTrophies);
        const DateTime roomEnd = _model->Room->FinalizedOn->ToLocalTime();
        _expireParams.Set({Concat(_model->Trophies), FormatShortDate(roomEnd)});
    }

    void DoContinue() {
        if (_visualState == LEADER) return _visualState.Set(SUMMARY);
        if (_visualState == COLLECT) return Complete();
        _visualState.Set(COLLECT);
        Start(FlyUp());
    }

    Routine FlyUp() {
        for (auto& reward : _model->Rewards) {
            if (reward->IsChest() || reward->IsCardPack() ||
                reward->Category() == HarbixCategoryEnum::CURRENCY_PROGRESSIONS) {
                continue;
            }
            reward->FlyUp(nullptr);
            co_await Seconds(FlyDelay);
        }
        co_await Seconds(CloseDelay);
        Complete();
    }

    void Complete() {
        if (!IsBeingClosed()) PopupContent::Accept();
    }

    // Credits the rewards together with the claim, which OnFinished starts. If the popup is removed earlier,
    // all the rewards are still in the inbox.
    void OnOutroAfterAcceptComplete() override {
        LocalInventoryEvent won;
        for (auto& reward : _model->Rewards) {
            if (!reward->IsChest() && !reward->IsCardPack()) {
                won.Credits.push_back(reward->ToPurchaseCommodityModel());
            }
        }
        if (!ConfigAs<ArenaRewardConfig>().IsOnlyShown) DomainEvents::Raise(won);
        _model->Callback();
    }

    Ref<LexaroArenaRewardsModel> _model;
    Observable<int> _rank;
    Observable<int> _visualState{LEADER};  // a SequenceState
    Observable<int> _leagueBonus;
    Observable<int> _placement;  // 1 to 3; 0 for any lower rank
    Observable<Ref<AssetConfig>> _leagueBonusIcon;
    Observable<bool> _hasLeagueBonus;
    Observable<bool> _isEnded;  // the trophies count for a league that has ended
    Observable<std::vector<Text>> _expireParams;  // how many, and when the room has ended
    ObservableList<Ref<LexaroArenaRewardsRowModel>> _rows;
    ObservableList<Ref<HarbixRewardModel>> _rewards;
    Observable<Action<>> _continue{{this, &LexaroArenaRewardPopup::DoContinue}};
};

}

void RegisterArenaResults() {
    REGISTER_PARTS(ArenaSummaryPopup, LexaroArenaRewardPopup);
}

}
