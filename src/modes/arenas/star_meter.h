// The progress bar of a round in an arena. It leads to three stars, each of which brings a prize.
#pragma once
#include "framework/mvvm/view_model.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

struct GameDetailDto;
struct GameScoreUpdatedEvent;

enum class StarMeterPrizeStates : int32_t { OFF = 0, WARM = 1, EARNED = 2, HIDE = 3 };
ENUM_NAMES(StarMeterPrizeStates, OFF, WARM, EARNED, HIDE)

struct ArenaStarMeterPrizeModel : ModelBase {
    enum class PrizeType { NONE, SCOREBONUS, SCOREMULTIPLIER, COMMODITY, CHEST };

    PrizeType Type{};
    float Quantity = 0;
    Ref<HarbixRewardModel> Reward;  // null unless Type is COMMODITY or CHEST
    int ScoreSegmentStart = 0;      // ScoreThreshold of the previous star
    int ScoreThreshold = 0;         // the score that earns the star
    StarMeterPrizeStates State{};   // as the meter shows it now
};

// `frameScore` is the score that the meter shows in the current frame of its animation.
struct ArenaStarMeterModel : Object {
    ArenaStarMeterModel() = default;
    explicit ArenaStarMeterModel(const GameDetailDto& game);

    int Score = 0;  // without the bonus points that the stars have added
    std::vector<Ref<ArenaStarMeterPrizeModel>> Prizes;  // none for a game without stars

    // A score multiplier is hidden as soon as a higher one is earned.
    StarMeterPrizeStates CalculateStarState(size_t star, int frameScore) const;
    // From 0 to 1. Each star has the same share of the bar, however many points it takes.
    float GetFillPercent(int frameScore) const;
};

class ArenaStarMeterVM final : public ViewModel<ArenaStarMeterModel> {
public:
    static void Describe(PartFields& f);
    void ShowScore(int frameScore);
    // The first star that brings this commodity, or the whole meter if there is none.
    Node& SourceOf(const Text& commodityKey) const;

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelBind() override;
    void OnModelUnBind() override;
    void OnScoreUpdated(const GameScoreUpdatedEvent& event);

    // If true, the meter follows the score of the game. Otherwise it only moves when ShowScore is called.
    bool _autoPlay = true;
    bool _bindsToMatch = false;  // shows the match that is open on the board
    std::vector<Weak<ViewModel<>>> _stars;
    Observable<float> _fillPercent;
    int _score = 0;  // as shown now
    RoutineHandle _fillAnimation;
    Connection _scoreUpdated;
};

void RegisterArenaStarMeter();

}
