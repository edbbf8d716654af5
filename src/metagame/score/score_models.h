// What a profile shows: cards of statistics, and the rating by its parts. Labels are the keys of texts.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/action.h"
#include "framework/shell/api/navigation_views.h"
#include "metagame/api/enums/feature_locks.h"
#include "metagame/api/profile_model.h"
#include "social/api/records/rating.h"
#include "social/api/records/rating_config.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

enum class ScoreComparisonBest : int32_t { OTHER = 0, PLAYER = 1, NONE = 2, BOTH = 3 };
ENUM_NAMES(ScoreComparisonBest, OTHER, PLAYER, NONE, BOTH)

inline ScoreComparisonBest BestOf(int player, int other) {
    return player == other ? ScoreComparisonBest::NONE
        : player > other   ? ScoreComparisonBest::PLAYER
                           : ScoreComparisonBest::OTHER;
}

// ---- Statistics ----

struct ScoreFigureModel : Object {
    const char* Label;
    int Value;
    std::optional<int> ComparedValue;  // in a comparison
    int Percentile = -1;               // none: no medal
    DateTime Date;                     // of a record; the earliest when it is not known
    Ref<AssetConfig> Picture, ComparedPicture;  // in place of the numbers
    Text Name;                                  // of what the picture shows; told when there is only one
    FeatureLocks Lock = FeatureLocks::NONE;     // whose feature it is of, if either player has it not yet
    Text Needs, ComparedNeeds;                  // in place of the number of who has not
    NavigationViews Opens{};                    // with a tap

    ScoreFigureModel(const char* label, int value, std::optional<int> compared)
        : Label(label), Value(value), ComparedValue(compared) {}
};

struct PlayedWordMilestone : Object {
    const char* Label = "";
    Ref<LexaroPlayerModel> Player;  // in a comparison
    Ref<StatWord> Word;
    int Score = 0;  // of its whole turn
    DateTime Date;
};

struct WinLoseBarModel : Object {
    int Win, Ties, Losses;

    WinLoseBarModel(int wins, int ties, int losses) : Win(wins), Ties(ties), Losses(losses) {}
};

struct ScoreCardModel : Object {
    struct Page {
        Ref<WinLoseBarModel> Results;
        std::vector<Ref<ScoreFigureModel>> Figures;
        std::vector<Ref<PlayedWordMilestone>> Words;
    };

    const char *Title = "", *Icon = "";
    Ref<LexaroProfileModel> Player, Compared;  // none on the player's own profile
    Page Normal;
    std::optional<Page> Express;  // once either of the two has played such games
    bool ShowsExpress = false;    // as chosen
};

// Those that there is something to say on; `compared` may be none.
std::vector<Ref<ScoreCardModel>> LoadScoreCards(
    const Ref<LexaroProfileModel>& player, const Ref<LexaroProfileModel>& compared);

// ---- The rating ----

struct IntStat {
    int Value = 0, MaxValue = 0;
    int PreviousValue = 0;  // or, in a comparison, the other player's

    static float Share(int value, int of) {
        return of > 0 ? std::clamp(float(value) / float(of), 0.f, 1.f) : 0;
    }
    float Progress() const { return Share(Value, MaxValue); }
    int Difference() const { return Value - PreviousValue; }
};

// A part of the rating, or one of the figures that a part is made of.
struct ScoreElementModel : Object {
    Text Label;
    IntStat Score;
    Ref<Lexaro::Kpi> Kpi;  // as the server has it; never null
    Ref<KpiConfig> Config;  // of a figure
    const char* Category = "";                    // of a part, for analytics
    std::vector<Ref<ScoreElementModel>> Figures;  // of a part
};

struct ScoreMeterModel : Object {
    static constexpr int NUM_TIERS = 5;

    IntStat Score;
    int ScorePercentile = 0;
    std::vector<Ref<ScoreElementModel>> Parts;  // those that are worth any points
    Ref<LexaroPlayerModel> Player, Compared;    // the latter in a comparison
    bool IsLocked = false, IsComparedLocked = false, IsNew = false;
    int RequiredLevel = 0;

    // `other` is the player's previous rating, or that of whom he is compared with.
    ScoreMeterModel(const ScoreConfig& config, const LexaroScore& score, const LexaroScore& other);
    int TierOf(int score) const {
        return std::min(int(IntStat::Share(score, Score.MaxValue) * NUM_TIERS), NUM_TIERS - 1);
    }
    std::pair<int, int> RangeOf(int tier) const;
};

}
