// The way to a round's three stars, each with its prize.
#pragma once
#include "framework/mvvm/view_model.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

struct GameDetailDto;

enum class StarMeterPrizeStates : int32_t { OFF = 0, WARM = 1, EARNED = 2, HIDE = 3 };
ENUM_NAMES(StarMeterPrizeStates, OFF, WARM, EARNED, HIDE)

struct ArenaStarMeterPrizeModel : ModelBase {
    enum class PrizeType { NONE, SCOREBONUS, SCOREMULTIPLIER, COMMODITY, CHEST };

    PrizeType Type{};
    float Quantity = 0;
    Ref<HarbixRewardModel> Reward;  // of a commodity or a chest
    int ScoreSegmentStart = 0, ScoreThreshold = 0;
    StarMeterPrizeStates State{};  // as it is shown
};

struct ArenaStarMeterModel : Object {
    ArenaStarMeterModel() = default;
    explicit ArenaStarMeterModel(const GameDetailDto& game);  // a game without stars has no prizes

    int Score = 0;  // without what the stars have added
    std::vector<Ref<ArenaStarMeterPrizeModel>> Prizes;

    // a higher multiplier hides a lower one
    StarMeterPrizeStates CalculateStarState(size_t star, int frameScore) const;
    // each star has the same share of the bar
    float GetFillPercent(int frameScore) const;
};

class ArenaStarMeterVM final : public ViewModel<ArenaStarMeterModel> {
public:
    static void Describe(PartFields& f);
    void ShowScore(int frameScore);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelBind() override;
    void OnModelUnBind() override;

    bool _autoPlay = true;        // it follows the score of the game
    bool _bindsToMatch = false;   // of the board
    std::vector<Weak<ViewModel<>>> _stars;
    Observable<float> _fillPercent;
    int _score = 0;
    RoutineHandle _fill;
    Connection _scoreUpdated;
};

void RegisterArenaStarMeter();

}
