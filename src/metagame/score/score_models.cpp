/*
 * Turns the statistics of one or two players into cards for the screen, and two rating records
 * into a meter with parts. LoadScoreCards points a PageWriter at an empty page for each card and
 * kind of game, runs one Write method on it, and drops the card if its normal page got no figures.
 * The writer's methods append to that shared page, so their order is the order of the figures, and
 * steps that work on the last figures must follow directly after those were added. A null
 * `compared` means that a player sees the own profile, which brings percentiles in place of a
 * second value. The rating works separately: ScoreMeterModel chains PartReader calls into one
 * model per part and then adds up their points.
 */
#include "metagame/score/score_models.h"

#include "base/culture.h"
#include "framework/assets/api/localizable_string.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/level_up_service.h"
#include "modes/api/league_models.h"
#include "modes/leagues/leagues_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "social/api/records/profile.h"
#include "social/api/records/profile_stats.h"
#include "social/api/records/stat_keys.h"

namespace Lexaro {

// ---- Statistics ----

namespace {

using Profile = Ref<LexaroProfileModel>;
using Measure = Function<int(const LexaroProfileModel&)>;

// Fills one page of a card from the statistics of one kind of game.
struct PageWriter {
    // Belongs to the caller and must outlive the writer. LoadScoreCards passes either the card's
    // normal page or a local page for express games.
    ScoreCardModel::Page& page;
    // `player` is dereferenced without a check and must be set, while `compared` may be null.
    const Profile &player, &compared;
    // Builds the statistic names for one game mode. This is what lets the same Write method fill
    // both the normal and the express page.
    LexaroStats::Page keys;
    Service<ILevelUpService> levels{};

    // Makes a function instead of a number, so that the same statistic can be read from both
    // players. The key is captured by copy because the measure is used after this call has
    // returned.
    static Measure Statistic(const Text& key) {
        // Negative values become 0, so a stored -1 shows up as 0.
        return [key](auto& profile) { return std::max(profile.Stats->UserStats.Get(key), 0); };
    }
    // A statistic that each kind of game has for itself.
    Measure ModeStatistic(const char* root) const { return Statistic(keys.CounterKey(root)); }
    // The day is stored as a plain number, which passes through the same lower limit of 0 before
    // it is converted to a date.
    DateTime LastDate(const LexaroProfileModel& profile, const char* root) const {
        return LexaroStats::LastDatePlayed::GetDate(Statistic(keys.DayKey(root))(profile));
    }
    bool AnyoneHas(const Measure& measure) const {
        return measure(*player) > 0 || (compared && measure(*compared) > 0);
    }

    // The returned reference is to the figure itself, not to its slot in the vector, so it stays
    // usable when later figures make the vector grow.
    ScoreFigureModel& AddFigure(
        const char* label, const Measure& measure, const Text& percentileKey = nullptr) {
        auto& figure = *page.Figures.emplace_back(Make<ScoreFigureModel>(label, measure(*player)));
        // A comparison leaves Percentile at its default of -1 even if a key was given, so no medal
        // appears next to two values.
        if (compared) {
            figure.ComparedValue = measure(*compared);
        } else if (!percentileKey.Empty()) {
            // The fallback of -1 keeps a percentile that doesn't exist apart from a real 0.
            figure.Percentile = player->Stats->UserStats.Get(percentileKey, -1);
        }
        return figure;
    }

    // Adds up to two entries, the player's first and then the other player's. `pick` chooses which
    // word of the play to show, such as its root word or its highest one, while the score is that
    // of the play as a whole.
    void AddWord(const char* label, const Text& key, const char* dateRoot,
        Ref<StatWord> (StatWordPlay::*pick)() const) {
        for (auto& profile : {player, compared}) {
            auto play = profile ? profile->Stats->WordStats.Get(key) : nullptr;
            // Skips a missing second player as well as a player who has no such play, so one entry
            // may stand alone in a comparison.
            if (!play || play->PlayedWords.empty()) continue;
            auto& word = *page.Words.emplace_back(Make<PlayedWordMilestone>());
            word.Label = label;
            word.Player = compared ? profile : nullptr;
            word.Word = ((*play).*pick)();
            word.Score = play->Score();
            word.Date = LastDate(*profile, dateRoot);
        }
    }
    void AddLastBingo() {
        AddWord("SCORE_LAST_BINGO", keys.NamedKey("LastBingo", "Word"), "Words.LastBingo",
            &StatWordPlay::RootWord);
    }

    // Adds a figure that shows a picture and a name per player instead of numbers. The callback
    // returns an empty pair for a player who has nothing to show.
    void AddPicture(const char* label,
        const Function<std::pair<Ref<AssetConfig>, Text>(const LexaroProfileModel&)>& findPictureAndName) {
        const auto [own, name] = findPictureAndName(*player);
        const auto [other, otherName] =
            compared ? findPictureAndName(*compared) : std::pair<Ref<AssetConfig>, Text>();
        // One picture is enough for a figure. The side without one keeps a null picture and an
        // empty name.
        if (!own && !other) return;
        auto& figure = *page.Figures.emplace_back(Make<ScoreFigureModel>(label));
        figure.Picture = own;
        figure.ComparedPicture = other;
        figure.Name = name;
        figure.ComparedName = otherName;
    }
    // Shows what each player has equipped in this category. The lambda holds only a view of the
    // category, which is enough because AddPicture calls it before returning.
    void AddEquippedItem(const char* label, std::string_view category) {
        AddPicture(label, [category](auto& profile) -> std::pair<Ref<AssetConfig>, Text> {
            auto item = profile.GetEquipped(Text(category));
            // Without an equipped tile the default tile takes its place. Other categories have no
            // such fallback, so a player without a frame adds no picture.
            if (!item && category == CommodityKeys::CategoryKeys::Tiles) {
                item = Service<IHarbixCommodityService>()->GetCommodity(CommodityKeys::DEFAULT_TILE);
            }
            if (!item) return {};
            return {item->GetBestIcon(1),
                LocalizableString{"COMMODITY_NAME:" + item->CommodityKey, item->Name}.Localize()};
        });
    }

    // ---- Figures of features that a player may not have unlocked ----

    // Tells by a player's level whether the player has unlocked a feature.
    struct Access {
        FeatureLocks feature;
        // Computed from `feature`, which must therefore stay declared before it: members are
        // initialised in the order of their declaration.
        int level = Service<ILevelUpService>()->GetLevelToUnlock(feature);

        // Returns "" if the player has unlocked the feature.
        Text RequirementFor(const Profile& profile) const {
            // A null profile has no requirement. With an unlock level of 8, a player at level 7
            // gets the text and a player at level 8 gets "".
            return profile && profile->Level < level ? Text(Format("LEVEL_X_REQUIRED"_text.Localize(), level))
                                                     : Text("");
        }
    };
    // True as soon as one of the two players is below the level, even if the other has the
    // feature.
    bool IsLocked(const Access& access) const {
        return !access.RequirementFor(player).Empty() || !access.RequirementFor(compared).Empty();
    }
    // Marks the last figures of the page as belonging to this feature.
    void AssignLastFigures(const Access& access, size_t figureCount) {
        // The page must already hold at least `figureCount` figures, since taking a longer span
        // than there is would be undefined. Call this before anything else is appended, or the
        // wrong figures get the lock.
        for (auto& figure : std::span(page.Figures).last(figureCount)) {
            figure->Lock = access.feature;
            figure->RequirementText = access.RequirementFor(player);
            figure->ComparedRequirementText = access.RequirementFor(compared);
        }
    }

    // Returns what this player needs for the leagues, or "" if they are open. The feature locks only concern
    // the player of this device. For others, the level and the statistics tell whether they take part.
    Text LeagueRequirementFor(const Profile& profile) const {
        if (!profile) return "";
        // The level of the arenas stands for both features here. The leagues' own lock is only
        // looked at for the player of this device.
        const int level = levels->GetLevelToUnlock(FeatureLocks::ARENAS);
        auto hasCounted = [&](const char* key) { return profile->Stats->UserStats.Get(key) > 0; };
        bool isOpen = false;
        // Compares the references, so whichever profile was passed as `player` is judged by the
        // feature locks.
        if (profile == player) {
            isOpen = !levels->CheckFeatureLocked(FeatureLocks::ARENAS) &&
                !levels->CheckFeatureLocked(FeatureLocks::LEAGUES);
        } else {
            // The level alone isn't enough for another player: one of the two counters must be
            // above 0 too.
            isOpen = profile->Level >= level &&
                (hasCounted("GamesPlayed.TOURNAMENT_STYLE") || hasCounted("Leagues.HighestLeague"));
        }
        if (isOpen) return "";
        // The level comes first. The text about trophies is for a player who has reached the level
        // but for whom the leagues are still closed.
        if (profile->Level < level) return Format("LEVEL_X_REQUIRED"_text.Localize(), level);
        return "TROPHIES_REQUIRED"_text.Localize();
    }
    // Adds up to two figures, the current league and the highest one. Both carry the same
    // requirement texts, which are worked out once before the loop.
    void AddLeagues() {
        const Text requirement = LeagueRequirementFor(player);
        const Text comparedRequirement = LeagueRequirementFor(compared);
        auto findTier = [](const Profile& profile, const Text& missing,
                            bool highest) -> Ref<LeaguesTierModel> {
            // A player without a current tier gets no highest tier either, because the negative
            // LeagueTierId ends the search for both figures.
            if (!profile || !missing.Empty() || profile->LeagueTierId < 0) return nullptr;
            return Service<LeaguesService>()->FindTier(
                highest ? profile->Stats->UserStats.Get("Leagues.HighestLeague") : profile->LeagueTierId);
        };
        for (auto [label, highest] : {std::pair{"SCORE_LEAGUE", false}, {"SCORE_HIGHEST_LEAGUE", true}}) {
            const auto own = findTier(player, requirement, highest);
            const auto other = findTier(compared, comparedRequirement, highest);
            // Without any league, the first figure still says what the players need for it.
            const bool isOpenToAll = requirement.Empty() && comparedRequirement.Empty();
            // With no tier on either side, the highest league is dropped in any case, and the
            // current one only if nobody is missing a requirement. If one player is below the
            // level, a single figure without pictures remains to carry the text.
            if (!own && !other && (highest || isOpenToAll)) continue;
            auto& figure = *page.Figures.emplace_back(Make<ScoreFigureModel>(label));
            if (own) {
                figure.Picture = Make<AssetConfig>(own->Theme.GemImageAsset);
                figure.Name = own->LocalizedName();
            }
            if (other) {
                figure.ComparedPicture = Make<AssetConfig>(other->Theme.GemImageAsset);
                figure.ComparedName = other->LocalizedName();
            }
            // Follows the locks of this device, with the arenas checked first. LEAGUES is also the
            // result when neither feature is locked.
            figure.Lock = levels->CheckFeatureLocked(FeatureLocks::ARENAS) ? FeatureLocks::ARENAS
                                                                           : FeatureLocks::LEAGUES;
            figure.RequirementText = requirement;
            figure.ComparedRequirementText = comparedRequirement;
        }
    }

    void AddDuelStreaks() {
        // Uses its own keys for duels instead of `keys`, so these figures are the same on
        // whichever page they appear.
        const LexaroStats::Page duels(GameMode::DUEL);
        const Access access{.feature = FeatureLocks::DUELS};
        const bool hasAnyoneWon = AnyoneHas(Statistic(duels.CounterKey("Game.LongestWinStreak")));
        // If nobody has won and both players have the level, there is nothing to say. If nobody
        // has won but one of them is below the level, the longest streak is still added to carry
        // the requirement text.
        if (!hasAnyoneWon && !IsLocked(access)) return;
        AddFigure("SCORE_DUELS_LONGEST_STREAK", Statistic(duels.CounterKey("Game.LongestWinStreak")));
        if (hasAnyoneWon) {
            AddFigure("SCORE_DUELS_CURRENT_STREAK", Statistic(duels.CounterKey("Game.WinStreak")));
        }
        // The number must match what was added above: two figures after a win, otherwise one.
        AssignLastFigures(access, hasAnyoneWon ? 2 : 1);
    }
    void AddStreaks() {
        AddFigure("SCORE_LONGEST_STREAK", ModeStatistic("Game.LongestWinStreak"));
        AddFigure("SCORE_CURRENT_STREAK", ModeStatistic("Game.WinStreak"));
    }

    // ---- The cards ----

    void WriteWordScore() {
        AddFigure("SCORE_AVERAGE", ModeStatistic("Words.AverageScore"),
            keys.NamedKey("Words.Average", "ScorePercentile"));
        AddFigure("SCORE_BEST", ModeStatistic("Words.LargestScore"),
            keys.NamedKey("Words.Highest", "ScorePercentile"));
        AddWord("SCORE_BEST_WORD", keys.NamedKey("Highest", "ScoringWord"), "Words.LargestScore",
            &StatWordPlay::HighestWord);
    }

    void WriteGameScore() {
        AddFigure(
            "SCORE_AVERAGE", ModeStatistic("AverageScore"), keys.NamedKey("Game.Average", "ScorePercentile"));
        auto& best = AddFigure(
            "SCORE_BEST", ModeStatistic("HighScore"), keys.NamedKey("Game.Highest", "ScorePercentile"));
        // Only the player's record gets a date. The other player's best score is shown without
        // one.
        best.Date = LastDate(*player, "HighScore");
        // Bingos appear here only in a comparison. On a player's own profile WriteMilestones shows
        // them, and that card isn't part of a comparison.
        if (compared) {
            AddFigure("SCORE_BINGOS", ModeStatistic("BingoWordsPlayed"));
            AddLastBingo();
        }
    }

    void WriteMilestones() {
        // Reads the player alone, which suffices because LoadScoreCards uses this method only when
        // there is nobody to compare with.
        auto own = [&](const char* root) { return ModeStatistic(root)(*player); };
        // Results stays null before the first game. Resigned games count as losses: 10 wins, 1
        // tie, 4 losses and 2 resigns give a bar of 10, 1 and 6.
        if (own("GamesPlayed") > 0) {
            page.Results = Make<WinLoseBarModel>(own("Wins"), own("Ties"), own("Losses") + own("Resigns"));
        }
        AddFigure("SCORE_WINS", ModeStatistic("Wins"), keys.NamedKey("WinRate", "Percentile"));
        // This key has no game mode in it. The figure is added only when it exceeds the wins of
        // this page's mode, so equal numbers aren't shown twice.
        const Measure allWins = Statistic("Wins");
        if (allWins(*player) > own("Wins")) AddFigure("SCORE_ALL_WINS", allWins);
        AddStreaks();
        AddDuelStreaks();
        AddLeagues();
        // Each bucket also counts the plays of the higher buckets.
        const int from50 = own("Words.ScoreBuckets.Fifty");
        // Taking the larger value keeps the differences below from going negative. With 3 plays in
        // Fifty and 2 in Forty, from40 becomes 3 and the middle figure shows 0 instead of -1.
        const int from40 = std::max(own("Words.ScoreBuckets.Forty"), from50);
        const int from30 = std::max(own("Words.ScoreBuckets.Thirty"), from40);
        // Subtracting the next higher bucket leaves the plays of one range. Counts of 25, 10 and 3
        // become 15, 7 and 3. The three figures are added even when they are 0.
        for (auto [label, count] : {std::pair{"SCORE_WORDS_30", from30 - from40},
                 {"SCORE_WORDS_40", from40 - from50}, {"SCORE_WORDS_50", from50}}) {
            page.Figures.push_back(Make<ScoreFigureModel>(label, count));
        }
        AddFigure("SCORE_BINGOS", ModeStatistic("BingoWordsPlayed"));
        AddWord("SCORE_LONGEST_WORD", keys.NamedKey("LongestWord", ""), "Words.Longest",
            &StatWordPlay::LongestWord);
        AddLastBingo();
    }

    void WriteLifeTime() {
        AddFigure("SCORE_REGULAR_WINS", ModeStatistic("Wins"));  // without express games
        AddStreaks();
        AddDuelStreaks();
        AddLeagues();
    }

    // Reads the record stored with the other player's profile and uses neither `keys` nor
    // `player`. Both `compared` and its HeadToHeadStats must be set, which LoadScoreCards relies
    // on as well when it checks for common games.
    void WriteHeadToHead() {
        auto& record = *compared->HeadToHeadStats;  // Wins are the player's, Losses the other player's wins
        auto add = [&](const char* label, int own, int other) {
            page.Figures.push_back(Make<ScoreFigureModel>(label, std::max(own, 0), std::max(other, 0)));
        };
        add("SCORE_WINS", record.Wins, record.Losses);
        add("SCORE_POINTS", record.TotalScore, record.OpponentTotalScore);
        add("SCORE_AVERAGE_WORD", record.AvgMoveScore, record.OpponentAvgMoveScore);
        // The player's losing streak is the other player's winning streak, so it serves as the
        // second value.
        add("SCORE_LONGEST_STREAK", record.LongestWinStreak, record.LongestLosingStreak);
        add("SCORE_CURRENT_STREAK", record.CurrentWinStreak, record.CurrentLosingStreak);
    }

    void WriteDailyPuzzle() {
        // Wraps a method of ProfileStats as a measure, so that AnyoneHas and AddFigure can treat
        // it like a stored statistic. Unlike Statistic, it passes the result on without a lower
        // limit.
        auto measureOf = [](auto stat) -> Measure {
            return [stat](auto& profile) { return (ProfileStats(*profile.Stats).*stat)(); };
        };
        const Measure mastered = measureOf(&ProfileStats::DailyPuzzleMastered);
        const Measure pieces = measureOf(&ProfileStats::DailyPuzzlePieces);
        // Leaves the page empty, which makes LoadScoreCards drop the card. A streak on its own
        // doesn't bring the card back.
        if (!AnyoneHas(mastered) && !AnyoneHas(pieces)) return;
        AddFigure("SCORE_PUZZLES_MASTERED", mastered);
        AddFigure("SCORE_PUZZLE_PIECES", pieces);
        AddFigure("SCORE_CURRENT_STREAK", measureOf(&ProfileStats::DailyPuzzleStreak));
    }

    void WriteCollections() {
        // Leaving the page without figures removes the whole card while the feature is switched
        // off.
        if (!Service<ICollectionsService>()->FeatureEnabled()) return;
        AddFigure("SCORE_TILES_COLLECTED", [](auto& profile) { return profile.CountCollectedTiles(); });
        AddFigure("SCORE_SETS_COMPLETED", Statistic("Collections.Completed"));
        // Must come before the equipped items, which may or may not add a figure and would shift
        // which two are the last.
        AssignLastFigures({.feature = FeatureLocks::META}, 2);
        AddEquippedItem("SCORE_WORN_TILE", CommodityKeys::CategoryKeys::Tiles);
        // If no tile was added, the last figure is the one for completed sets. It has no picture,
        // so the check keeps the tap away from it. This has to happen before the frame is added,
        // because the frame would then be last.
        if (!compared && page.Figures.back()->Picture) {
            page.Figures.back()->TapDestination = NavigationViews::POPUP_VANITY_TILES_INVENTORY;
        }
        AddEquippedItem("SCORE_WORN_FRAME", "AvatarFrames");
    }
};

}

// The cards come out in the order of the `add` calls below. `player` must be set, and a null
// `compared` selects the cards of the own profile.
std::vector<Ref<ScoreCardModel>> LoadScoreCards(const Profile& player, const Profile& compared) {
    std::vector<Ref<ScoreCardModel>> cards;
    // Takes the Write method as a pointer to member, so that one method can run on two writers
    // with different keys.
    auto add = [&](const char* title, const char* icon, void (PageWriter::*write)(), bool hasExpressPage) {
        auto card = Make<ScoreCardModel>();
        card->Title = title;
        card->Icon = icon;
        card->Player = player;
        card->Compared = compared;
        (PageWriter{card->Normal, player, compared, LexaroStats::Page(GameMode::MODERN)}.*write)();

        // Filled apart from the card, so that Express stays unset unless there is something to put
        // there.
        ScoreCardModel::Page page;
        PageWriter express{page, player, compared, LexaroStats::Page(GameMode::EXPRESS)};
        // One player with express words is enough to add the page for both. The other player's
        // figures then come from the same keys.
        if (hasExpressPage && express.AnyoneHas(express.ModeStatistic("Words.PlayedCount"))) {
            (express.*write)();
            // Copies the page, so this must come after the Write method has filled it.
            card->Express = page;
        }
        // Only the figures of the normal page decide. Words alone, or a filled express page, don't
        // keep a card.
        if (!card->Normal.Figures.empty()) cards.push_back(card);
    };
    // Without a common game the record would hold nothing to compare, so the card is left out.
    // Otherwise it comes first.
    if (compared && compared->HeadToHeadStats->GamesPlayed > 0) {
        add("SCORE_HEAD_TO_HEAD", "swords", &PageWriter::WriteHeadToHead, /*hasExpressPage=*/false);
    }
    add("SCORE_WORD_SCORE", "book", &PageWriter::WriteWordScore, /*hasExpressPage=*/true);
    add("SCORE_GAME_SCORE", "trophy", &PageWriter::WriteGameScore, /*hasExpressPage=*/true);
    // The two cards exclude each other. The one for a comparison has no express page and leaves
    // out results, score ranges and words.
    if (compared) {
        add("SCORE_LIFETIME", "flag", &PageWriter::WriteLifeTime, /*hasExpressPage=*/false);
    } else {
        add("SCORE_MILESTONES", "flag", &PageWriter::WriteMilestones, /*hasExpressPage=*/true);
    }
    add("SCORE_DAILY_PUZZLE", "calendar", &PageWriter::WriteDailyPuzzle, /*hasExpressPage=*/false);
    add("SCORE_COLLECTIONS", "cards", &PageWriter::WriteCollections, /*hasExpressPage=*/false);
    return cards;
}

// ---- The rating ----

namespace {

// Reads one part of the rating from two ratings. Parts and figures that a rating doesn't have count as 0
// points.
template <class Part>
struct PartReader {
    // Neither is null once the constructor has run, so Figure can read their members without
    // checking.
    Ref<Part> current, other;
    Ref<ScoreElementModel> model = Make<ScoreElementModel>();

    // Replaces a missing part by an empty one. `current` and `other` are handled separately, so a
    // part that only one rating has still shows that rating's points.
    PartReader(const char* label, const char* category, const Ref<Part>& currentPart,
        const Ref<Part>& otherPart, int maxScore)
        : current(currentPart ? currentPart : Make<Part>()), other(otherPart ? otherPart : Make<Part>()) {
        model->Label = label;
        model->Category = category;
        model->Kpi = current;
        // The order is value, maximum, previous value. The other rating takes the place of the
        // previous value.
        model->Score = {current->Score, maxScore, other->Score};
    }

    // Adds one figure and returns the reader for chaining. The member pointer picks the same
    // figure from both ratings, and its type also determines K.
    template <class K>
    PartReader& Figure(const char* label, Ref<K> Part::* member, const Ref<KpiConfig>& config) {
        // A figure that isn't configured or can't earn points is skipped, but its points remain in
        // the part's score, which was read as a whole.
        if (!config || config->MaxScore <= 0) return *this;
        const Ref<K>& currentKpi = (*current).*member;
        const Ref<K>& otherKpi = (*other).*member;
        auto& figure = *model->Figures.emplace_back(Make<ScoreElementModel>());
        figure.Label = label;
        // An empty object stands in for a missing figure, which keeps Kpi non-null and makes the
        // score below readable. For the other rating a plain 0 is enough, since only its score is
        // used.
        figure.Kpi = currentKpi ? currentKpi : Make<K>();
        figure.Score = {figure.Kpi->Score, config->MaxScore, otherKpi ? otherKpi->Score : 0};
        figure.Config = config;
        return *this;
    }
};

}

// Needs all five part configurations to be set, because they are dereferenced before anything is
// checked. The percentile comes from `score` alone.
ScoreMeterModel::ScoreMeterModel(
    const ScoreConfig& config, const LexaroScore& score, const LexaroScore& other)
    : ScorePercentile(score.Percentile) {
    auto& classic = *config.ClassicConfig;
    auto& duels = *config.DuelsConfig;
    auto& arena = *config.ArenaConfig;
    auto& cards = *config.CollectionsConfig;
    auto& club = *config.ClubConfig;
    // Each reader is a temporary that ends with its expression. Taking `.model` at the end of the
    // chain keeps the finished element alive beyond it.
    Parts = {
        PartReader("SCORE_PART_CLASSIC", "lexaro", score.Core, other.Core, classic.MaxScore())
            .Figure("SCORE_KPI_WORD", &Core::AverageWordScore, classic.AverageWordScore)
            .Figure("SCORE_KPI_RATING", &Core::Elo, classic.Elo)
            .Figure("SCORE_KPI_TURNS", &Core::TurnsTaken, classic.TurnsTaken)
            .Figure("SCORE_KPI_BIG_PLAYS", &Core::BigPlays, classic.BigPlays)
            .model,
        PartReader("PROFILE_GAME_MODE_DUELS", "duels", score.Duels, other.Duels, duels.MaxScore())
            .Figure("SCORE_KPI_WORD", &Duels::AverageWordScore, duels.AverageWordScore)
            .Figure("SCORE_WINS", &Duels::WinRate, duels.WinRate)
            .Figure("SCORE_KPI_TURNS", &Duels::TurnsTaken, duels.TurnsTaken)
            .Figure("SCORE_KPI_BIG_PLAYS", &Duels::BigPlays, duels.BigPlays)
            .model,
        PartReader("SCORE_PART_ARENA", "arena", score.Arena, other.Arena, arena.MaxScore())
            .Figure("SCORE_GAME_SCORE", &Arena::AverageGameScore, arena.AverageGameScore)
            .Figure("SCORE_KPI_PLACEMENTS", &Arena::TopPlacements, arena.TopPlacements)
            .Figure("SCORE_KPI_TROPHIES", &Arena::TrophiesEarned, arena.TrophiesEarned)
            .Figure("SCORE_KPI_STARS", &Arena::StarsEarned, arena.StarsEarned)
            .model,
        PartReader("SCORE_COLLECTIONS", "collections", score.Collections, other.Collections, cards.MaxScore())
            .Figure("SCORE_KPI_CARDS", &Collections::CardsCollected, cards.CardCollection)
            .Figure("SCORE_TILES_COLLECTED", &Collections::TilesEarned, cards.TilesEarned)
            .Figure("SCORE_KPI_THEMED_CHESTS", &Collections::ThemedChests, cards.ThemedChests)
            .Figure("SCORE_KPI_CHESTS", &Collections::StandardChests, cards.StandardChests)
            .Figure("SCORE_SETS_COMPLETED", &Collections::AlbumsCompleted, cards.AlbumsCompleted)
            .model,
        PartReader("SCORE_PART_CLUB", "club", score.Club, other.Club, club.MaxScore())
            .Figure("SCORE_KPI_EXERCISES", &Club::ExercisesCompleted, club.ExercisesCompleted)
            .Figure("SCORE_KPI_TWO_LETTERS", &Club::TwoLetterWordsProgress, club.TwoLetter)
            .Figure("SCORE_KPI_TICKETS", &Club::TicketsSpent, club.TicketSpent)
            .Figure("SCORE_KPI_POINTS", &Club::PvpPointsScored, club.PvpPoints)
            .model,
    };
    // A negative maximum becomes 0, which then limits both totals to at most 0.
    Score.MaxValue = std::max(config.MaxScore, 0);
    for (auto& part : Parts) {
        // The total is capped after each part. With a maximum of 1000, parts of 600 and 500 points
        // give 600 and then 1000.
        Score.Value = std::min(Score.Value + part->Score.Value, Score.MaxValue);
        Score.PreviousValue = std::min(Score.PreviousValue + part->Score.PreviousValue, Score.MaxValue);
    }
    // Runs after the sum on purpose: a part without a maximum is hidden, yet the points it has
    // still count towards the total.
    std::erase_if(Parts, [](auto& part) { return part->Score.MaxValue <= 0; });
}

// Returns the first and last score of a tier, both inclusive, for a tier from 0 to NUM_TIERS - 1.
// With a maximum of 1000, tier 0 covers 0 to 199 and tier 4 covers 800 to 1000.
std::pair<int, int> ScoreMeterModel::RangeOf(int tier) const {
    auto firstScoreOf = [&](int tierIndex) {
        return int(std::nearbyint(float(Score.MaxValue) / NUM_TIERS * float(tierIndex)));
    };
    // A tier ends one point before the rounded start of the next, so neighbouring ranges leave no
    // gap and don't overlap. The last tier has no successor and includes the maximum itself.
    return {firstScoreOf(tier), tier == NUM_TIERS - 1 ? Score.MaxValue : firstScoreOf(tier + 1) - 1};
}

}
