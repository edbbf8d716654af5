// The models of a profile: the cards with statistics, and the rating with its parts. Labels are keys of
// localised texts.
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

inline ScoreComparisonBest CompareScores(int player, int other) {
    if (player == other) return ScoreComparisonBest::NONE;
    return player > other ? ScoreComparisonBest::PLAYER : ScoreComparisonBest::OTHER;
}

// ---- Statistics ----

struct ScoreFigureModel : Object {
    const char* Label;
    int Value;
    std::optional<int> ComparedValue;  // the other player's, in a comparison
    int Percentile = -1;               // -1: no medal
    DateTime Date;                     // when a record was set; DateTime::Min() if that isn't known
    Ref<AssetConfig> Picture, ComparedPicture;  // shown instead of the numbers
    Text Name, ComparedName;                    // of what the pictures show
    FeatureLocks Lock = FeatureLocks::NONE;  // the feature that the figure is about, if it can be locked
    Text RequirementText,
        ComparedRequirementText;  // shown instead of the number if that player hasn't unlocked the feature
    NavigationViews TapDestination{};  // where a tap leads

    explicit ScoreFigureModel(const char* label, int value = 0, std::optional<int> compared = std::nullopt)
        : Label(label), Value(value), ComparedValue(compared) {}
};

struct PlayedWordMilestone : Object {
    const char* Label = "";
    Ref<LexaroPlayerModel> Player;  // who has played the word; only set in a comparison
    Ref<StatWord> Word;
    int Score = 0;  // of the whole turn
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
    Ref<LexaroProfileModel> Player, Compared;  // Compared is null on the player's own profile
    Page Normal;
    std::optional<Page> Express;  // set if one of the players has played express games
    bool ShowsExpress = false;  // the player has chosen the page Express
};

// Returns the cards that have something to show. `compared` may be null.
std::vector<Ref<ScoreCardModel>> LoadScoreCards(
    const Ref<LexaroProfileModel>& player, const Ref<LexaroProfileModel>& compared);

// ---- The rating ----

struct IntStat {
    int Value = 0, MaxValue = 0;
    int PreviousValue = 0;  // or, in a comparison, the other player's

    static float Fraction(int value, int total) {
        return total > 0 ? std::clamp(float(value) / float(total), 0.f, 1.f) : 0;
    }
    float Progress() const { return Fraction(Value, MaxValue); }
    int Difference() const { return Value - PreviousValue; }
};

// A part of the rating, or one of the figures that a part is made of.
struct ScoreElementModel : Object {
    Text Label;
    IntStat Score;
    Ref<Lexaro::Kpi> Kpi;  // what the server has sent; never null
    Ref<KpiConfig> Config;  // only set for a figure
    const char* Category = "";  // only set for a part; used in analytics events
    std::vector<Ref<ScoreElementModel>> Figures;  // only set for a part
};

struct ScoreMeterModel : Object {
    static constexpr int NUM_TIERS = 5;

    IntStat Score;
    int ScorePercentile = 0;
    std::vector<Ref<ScoreElementModel>> Parts;  // without those that can't earn any points
    Ref<LexaroPlayerModel> Player, Compared;  // Compared is only set in a comparison
    bool IsLocked = false, IsComparedLocked = false, IsNew = false;
    int RequiredLevel = 0;

    // `other` is the player's previous rating or, in a comparison, the other player's rating.
    ScoreMeterModel(const ScoreConfig& config, const LexaroScore& score, const LexaroScore& other);
    int TierOf(int score) const {
        return std::min(int(IntStat::Fraction(score, Score.MaxValue) * NUM_TIERS), NUM_TIERS - 1);
    }
    std::pair<int, int> RangeOf(int tier) const;
};

}
