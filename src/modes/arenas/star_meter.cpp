/*
 * Turns the score of a round into a filling bar and a row of stars that light up as their
 * thresholds are reached. The model reads thresholds and prizes from the game's data once, and
 * then works out star states and fill from whatever score it is handed. The view passes each score
 * it shows through ShowScore, which stores new states in the prize models and notifies the views
 * of the stars. Score events change the model's Score at once, while an animation moves the shown
 * score after it. A model must be bound before ShowScore is called.
 */
#include "modes/arenas/star_meter.h"

#include "base/culture.h"
#include "engine/particles.h"
#include "match/hud/api/score_events.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "modes/shared/motion.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/score_rewards.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"

namespace Lexaro {

using PrizeType = ArenaStarMeterPrizeModel::PrizeType;
using enum StarMeterPrizeStates;

// Only a granted commodity gets a Reward; bonuses and multipliers return before that and are
// described by Type and Quantity alone. A reward of another kind keeps the type NONE.
static void ReadPrize(ArenaStarMeterPrizeModel& prize, const ThresholdReward& reward) {
    prize.Quantity = reward.Amount;
    if (reward.Type == RewardType::ScoreBonus) prize.Type = PrizeType::SCOREBONUS;
    if (reward.Type == RewardType::ScoreMultiplier) prize.Type = PrizeType::SCOREMULTIPLIER;
    if (reward.Type != RewardType::CommodityGranted) return;
    prize.Reward = Make<HarbixRewardModel>(reward.CommodityKey, int(reward.Amount));
    prize.Type = prize.Reward->IsChest() ? PrizeType::CHEST : PrizeType::COMMODITY;
}

// How many of the stars' bonus points the score on the board includes. They are granted when a round ends, so
// the board only shows them after the player has extended the round.
static int StarPointsOnBoard(const GameDetailDto& game) {
    // The first sum runs ahead and the second catches up at each extension. For a reward of 10, an
    // extension and a reward of 20, the result is 10; another extension would make it 30.
    int starPoints = 0, shownPoints = 0;
    for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions) {
        if (action.Is<ThresholdRewardAction>()) starPoints += action->Score();
        if (action.Is<ExtendGameAction>()) shownPoints = starPoints;
    }
    return shownPoints;
}

// Makes one prize for each threshold, in the order of the parcel. A game without the parcel ends
// up with no prizes.
ArenaStarMeterModel::ArenaStarMeterModel(const GameDetailDto& game) : Score(ScoreWithoutStars(game)) {
    auto stars = GetParcel<ThresholdRewardsDataParcel>(game.Data);
    for (size_t i = 0; stars && i < stars->ScoreThresholds.size(); ++i) {
        auto& prize = *Prizes.emplace_back(Make<ArenaStarMeterPrizeModel>());
        // Segments join end to end: thresholds of 50 and 120 give 0 to 50 and 50 to 120.
        prize.ScoreSegmentStart = i > 0 ? Prizes[i - 1]->ScoreThreshold : 0;
        prize.ScoreThreshold = stars->ScoreThresholds[i]->Score;
        auto& rewards = stars->RewardThresholds;
        // A threshold without a reward still gets its star, with the type NONE. Only the first
        // reward of a threshold is read.
        if (i < rewards.size() && !rewards[i]->Rewards.empty()) ReadPrize(prize, *rewards[i]->Rewards[0]);
    }
}

StarMeterPrizeStates ArenaStarMeterModel::CalculateStarState(size_t star, int frameScore) const {
    static constexpr float WarmPercent = 0.9f;
    auto& prize = *Prizes.at(star);
    const auto isEarnedMultiplier = [&](auto& other) {
        return other->Type == PrizeType::SCOREMULTIPLIER && other->ScoreThreshold <= frameScore;
    };
    // This comes before the check for EARNED, because an outdone multiplier has usually been
    // earned itself and would otherwise stay visible. For the last star the span is empty, so it
    // is never hidden.
    if (prize.Type == PrizeType::SCOREMULTIPLIER &&
        std::ranges::any_of(std::span(Prizes).subspan(star + 1), isEarnedMultiplier)) {
        return HIDE;
    }
    if (frameScore >= prize.ScoreThreshold) return EARNED;
    const int segmentLength = prize.ScoreThreshold - prize.ScoreSegmentStart;
    // The distance is measured from the start of the segment, not from zero. In a segment from 100
    // to 200 the star is OFF up to 189, WARM from 190 to 199 and EARNED from 200.
    const int warmFrom = RoundToInt(float(segmentLength) * WarmPercent);
    return frameScore - prize.ScoreSegmentStart >= warmFrom ? WARM : OFF;
}

// Finds the first star not yet earned and adds the progress towards it to the stars before it.
// With thresholds of 50, 100 and 200, a score of 150 gives (2 + 0.5) / 3, about 0.83. With no
// stars, or all of them earned, the bar is full.
float ArenaStarMeterModel::GetFillPercent(int frameScore) const {
    for (size_t i = 0; i < Prizes.size(); ++i) {
        auto& prize = *Prizes[i];
        if (frameScore >= prize.ScoreThreshold) continue;
        const int segmentLength = prize.ScoreThreshold - prize.ScoreSegmentStart;
        const float progress = float(frameScore - prize.ScoreSegmentStart) / float(segmentLength);
        return (float(i) + progress) / float(Prizes.size());
    }
    return 1;
}

// ---- On the screen ----

namespace {

class ArenaStarMeterPrizeVM final : public ViewModel<ArenaStarMeterPrizeModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ArenaStarMeterPrizeVM, _star, _sparks, _reward); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _state, _threshold, _bonus);
        ViewModel::Fields(binder);
    }

    // Sets the state directly, so a star that is already earned when the meter opens appears lit
    // without sound or sparks.
    void OnModelBind() override {
        ViewModel::OnModelBind();
        auto& prize = *Model();
        _threshold.Set(prize.ScoreThreshold);
        _bonus.Set(BonusText(prize));
        _reward->node->SetActive(bool(prize.Reward));
        _reward->Bind(prize.Reward);
        _state.Set(prize.State);
    }

    static Text BonusText(const ArenaStarMeterPrizeModel& prize) {
        if (prize.Type == PrizeType::SCOREMULTIPLIER) return Format("×{0}", prize.Quantity);
        if (prize.Type == PrizeType::SCOREBONUS) return Format("+{0}", prize.Quantity);
        return "";
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // The old state is still in _state here, so the effects play only on the step into EARNED.
        // Setting _state first would silence them.
        if (Model()->State == EARNED && _state.Value() != EARNED && IsActiveAndEnabled()) {
            PlayNamedSound("puzzle_piece");
            _sparks->Emit(10);
            Start(Bump(_star, 0.6f));
        }
        _state.Set(Model()->State);
    }

    Weak<Node> _star;
    Weak<Particles> _sparks;
    Weak<ViewModel<>> _reward;
    Observable<StarMeterPrizeStates> _state;
    Observable<int> _threshold;
    Observable<Text> _bonus;
};

}

void ArenaStarMeterVM::Describe(PartFields& f) {
    PART_FIELDS(f, ArenaStarMeterVM, _autoPlay, _bindsToMatch, _stars);
}

void ArenaStarMeterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _fillPercent);
    ViewModel::Fields(binder);
}

void ArenaStarMeterVM::OnStarted() {
    auto match = _bindsToMatch ? Service<ILexaroGameService>()->Game() : nullptr;
    if (match) Bind(Make<ArenaStarMeterModel>(*match->GameDetailDto));
}

void ArenaStarMeterVM::OnModelBind() {
    ViewModel::OnModelBind();
    // Runs before the stars are bound, so that each of them finds its current state in the model
    // and doesn't celebrate old progress. Without _autoPlay the bar begins empty and waits for
    // calls of ShowScore.
    ShowScore(_autoPlay ? Model()->Score : 0);
    for (size_t i = 0; i < _stars.size(); ++i) {
        _stars[i]->node->SetActive(i < Model()->Prizes.size());
        _stars[i]->Bind(i < Model()->Prizes.size() ? Model()->Prizes[i] : nullptr);
    }
    if (!_autoPlay) return;
    _scoreUpdated = DomainEvents::RegisterDomainEventHandler<GameScoreUpdatedEvent>(
        [this](auto& event) { OnScoreUpdated(event); });
}

// Handles two kinds of events. An additive 15 on a Score of 40 gives 55. A total of 130 that
// includes 30 star points gives 100 when the meter is tied to a match; without a match the total
// is taken as it is.
void ArenaStarMeterVM::OnScoreUpdated(const GameScoreUpdatedEvent& event) {
    auto match = _bindsToMatch ? Service<ILexaroGameService>()->Game() : nullptr;
    int score = event.Score;
    if (event.IsAdditive) {
        score += Model()->Score;
    } else if (match) {
        // The board's total can include bonus points of the stars, which don't count for the meter.
        score -= StarPointsOnBoard(*match->GameDetailDto);
    }
    Model()->Score = score;
    // Only one animation may drive the bar. The new one starts from the score shown now: if the
    // meter has got to 47 on its way to 55, it goes on from 47 without a jump.
    _fillAnimation.Stop();
    _fillAnimation = Start(Animate(0.5f, EquationEnum::SineEaseInOut, [this, from = float(_score)](float t) {
        ShowScore(RoundToInt(Lerp(from, float(Model()->Score), t)));
    }));
}

// The animation and the event handler both use Model(), so both have to end with the binding.
void ArenaStarMeterVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _fillAnimation.Stop();
    _scoreUpdated = {};
}

void ArenaStarMeterVM::ShowScore(int frameScore) {
    _score = frameScore;
    _fillPercent.Set(Model()->GetFillPercent(frameScore));
    for (size_t i = 0; i < Model()->Prizes.size(); ++i) {
        auto& prize = *Model()->Prizes[i];
        const StarMeterPrizeStates state = Model()->CalculateStarState(i, frameScore);
        // ShowScore runs on every frame of the animation, and this keeps unchanged stars from
        // being notified each time. The state is stored before the change is raised, because the
        // star's view reads it from the model.
        if (prize.State == state) continue;
        prize.State = state;
        prize.RaiseChange();
    }
}

Node& ArenaStarMeterVM::SourceOf(const Text& commodityKey) const {
    for (size_t i = 0; i < Model()->Prizes.size(); ++i) {
        auto& reward = Model()->Prizes[i]->Reward;
        if (reward && reward->CommodityKey == commodityKey) return *_stars.at(i)->node;
    }
    return *node;
}

void RegisterArenaStarMeter() {
    REGISTER_PARTS(ArenaStarMeterVM, ArenaStarMeterPrizeVM);
}

}
