#include "metagame/score/score_models.h"

#include "base/culture.h"
#include "framework/assets/api/localizable_string.h"
#include "metagame/api/collections_service.h"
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
    ScoreCardModel::Page& page;
    const Profile &player, &compared;
    LexaroStats::Page keys;
    Service<ILevelUpService> levels{};

    static Measure Plain(const Text& key) {
        return [key](auto& of) { return std::max(of.Stats->UserStats.Get(key), 0); };
    }
    Measure Counter(const char* root) const { return Plain(keys.Counter(root)); }
    DateTime Day(const LexaroProfileModel& of, const char* root) const {
        return LexaroStats::LastDatePlayed::GetDate(Plain(keys.Day(root))(of));
    }
    bool Any(const Measure& measure) const {
        return measure(*player) > 0 || (compared && measure(*compared) > 0);
    }

    ScoreFigureModel& Figure(
        const char* label, const Measure& measure, const Text& percentileKey = nullptr) const {
        auto& figure =
            *page.Figures.emplace_back(Make<ScoreFigureModel>(label, measure(*player), std::nullopt));
        if (compared) {
            figure.ComparedValue = measure(*compared);
        } else if (!percentileKey.Empty()) {
            figure.Percentile = player->Stats->UserStats.Get(percentileKey, -1);
        }
        return figure;
    }

    void Word(const char* label, const Text& key, const char* dayRoot,
        Ref<StatWord> (StatWordPlay::*pick)() const) const {
        for (auto& of : {player, compared}) {
            auto play = of ? of->Stats->WordStats.Get(key) : nullptr;
            if (!play || play->PlayedWords.empty()) continue;
            auto& word = *page.Words.emplace_back(Make<PlayedWordMilestone>());
            word.Label = label;
            word.Player = compared ? of : nullptr;
            word.Word = ((*play).*pick)();
            word.Score = play->Score();
            word.Date = Day(*of, dayRoot);
        }
    }
    void LastBingo() const {
        Word("SCORE_LAST_BINGO", keys.Named("LastBingo", "Word"), "Words.LastBingo", &StatWordPlay::RootWord);
    }

    void Picture(const char* label,
        const Function<std::pair<Ref<AssetConfig>, Text>(const LexaroProfileModel&)>& find) const {
        const auto [own, name] = find(*player);
        const auto other = compared ? find(*compared).first : nullptr;
        if (!own && !other) return;
        auto& figure = *page.Figures.emplace_back(Make<ScoreFigureModel>(label, 0, std::nullopt));
        figure.Picture = own;
        figure.ComparedPicture = other;
        figure.Name = compared ? Text() : name;
    }

    // Tells by a player's level whether the player has unlocked a feature.
    struct Access {
        FeatureLocks feature;
        int level = Service<ILevelUpService>()->GetLevelToUnlock(feature);

        Text WhyNot(const Profile& of) const {
            return of && of->Level < level ? Text(Format("LEVEL_X_REQUIRED"_text.Localize(), level))
                                           : Text("");
        }
    };
    bool IsLocked(const Access& access) const {
        return !access.WhyNot(player).Empty() || !access.WhyNot(compared).Empty();
    }
    // Marks the last figures of the page as belonging to this feature. `lines` is their number.
    void Lock(const Access& access, size_t lines) const {
        for (auto& figure : std::span(page.Figures).last(lines)) {
            figure->Lock = access.feature;
            figure->Needs = access.WhyNot(player);
            figure->ComparedNeeds = access.WhyNot(compared);
        }
    }

    // Returns what this player needs for the leagues, or "" if they are open. The feature locks only concern
    // the player of this device. For others, the level and the statistics tell whether they take part.
    Text WhyNoLeagues(const Profile& of) const {
        if (!of) return "";
        const int level = levels->GetLevelToUnlock(FeatureLocks::ARENAS);
        auto counted = [&](const char* key) { return of->Stats->UserStats.Get(key) > 0; };
        bool isOpen = false;
        if (of == player) {
            isOpen = !levels->CheckFeatureLocked(FeatureLocks::ARENAS) &&
                !levels->CheckFeatureLocked(FeatureLocks::LEAGUES);
        } else {
            isOpen = of->Level >= level &&
                (counted("GamesPlayed.TOURNAMENT_STYLE") || counted("Leagues.HighestLeague"));
        }
        if (isOpen) return "";
        if (of->Level < level) return Format("LEVEL_X_REQUIRED"_text.Localize(), level);
        return "SCORE_NOT_YET"_text.Localize();
    }
    void Leagues() const {
        const Text needs = WhyNoLeagues(player);
        const Text comparedNeeds = WhyNoLeagues(compared);
        auto tierOf = [](const Profile& of, const Text& whyNot, bool highest) -> Ref<LeaguesTierModel> {
            if (!of || !whyNot.Empty() || of->LeagueTierId < 0) return nullptr;
            return Service<LeaguesService>()->FindTier(
                highest ? of->Stats->UserStats.Get("Leagues.HighestLeague") : of->LeagueTierId);
        };
        for (auto [label, highest] : {std::pair{"SCORE_LEAGUE", false}, {"SCORE_HIGHEST_LEAGUE", true}}) {
            const auto own = tierOf(player, needs, highest);
            const auto other = tierOf(compared, comparedNeeds, highest);
            // Without any league, the first figure still says what the players need for it.
            const bool isOpenToAll = needs.Empty() && comparedNeeds.Empty();
            if (!own && !other && (highest || isOpenToAll)) continue;
            auto& figure = *page.Figures.emplace_back(Make<ScoreFigureModel>(label, 0, std::nullopt));
            if (own) figure.Picture = Make<AssetConfig>(own->Theme.GemImageAsset);
            if (other) figure.ComparedPicture = Make<AssetConfig>(other->Theme.GemImageAsset);
            if (own && !compared) figure.Name = own->LocalizedName();
            figure.Lock = levels->CheckFeatureLocked(FeatureLocks::ARENAS) ? FeatureLocks::ARENAS
                                                                           : FeatureLocks::LEAGUES;
            figure.Needs = needs;
            figure.ComparedNeeds = comparedNeeds;
        }
    }

    void Worn(const char* label, std::string_view category) const {
        Picture(label, [category](auto& of) -> std::pair<Ref<AssetConfig>, Text> {
            const auto worn = of.GetEquipped(Text(category));
            if (!worn) return {};
            return {worn->GetBestIcon(1),
                LocalizableString{"COMMODITY_NAME:" + worn->CommodityKey, worn->Name}.Localize()};
        });
    }

    void DuelStreaks() const {
        const LexaroStats::Page duels(GameMode::DUEL);
        const Access access{.feature = FeatureLocks::DUELS};
        const bool anyWon = Any(Plain(duels.Counter("Game.LongestWinStreak")));
        if (!anyWon && !IsLocked(access)) return;
        Figure("SCORE_DUELS_LONGEST_STREAK", Plain(duels.Counter("Game.LongestWinStreak")));
        if (anyWon) Figure("SCORE_DUELS_CURRENT_STREAK", Plain(duels.Counter("Game.WinStreak")));
        Lock(access, anyWon ? 2 : 1);
    }
    void Streaks() const {
        Figure("SCORE_LONGEST_STREAK", Counter("Game.LongestWinStreak"));
        Figure("SCORE_CURRENT_STREAK", Counter("Game.WinStreak"));
    }

    // ---- The cards ----

    void WordScore() const {
        Figure(
            "SCORE_AVERAGE", Counter("Words.AverageScore"), keys.Named("Words.Average", "ScorePercentile"));
        Figure("SCORE_BEST", Counter("Words.LargestScore"), keys.Named("Words.Highest", "ScorePercentile"));
        Word("SCORE_BEST_WORD", keys.Named("Highest", "ScoringWord"), "Words.LargestScore",
            &StatWordPlay::HighestWord);
    }

    void GameScore() const {
        Figure("SCORE_AVERAGE", Counter("AverageScore"), keys.Named("Game.Average", "ScorePercentile"));
        const DateTime bestDay = Day(*player, "HighScore");
        Figure("SCORE_BEST", Counter("HighScore"), keys.Named("Game.Highest", "ScorePercentile")).Date =
            bestDay;
        if (compared) {
            Figure("SCORE_BINGOS", Counter("BingoWordsPlayed"));
            LastBingo();
        }
    }

    void Milestones() const {
        auto own = [&](const char* root) { return Counter(root)(*player); };
        if (own("GamesPlayed") > 0) {
            page.Results = Make<WinLoseBarModel>(own("Wins"), own("Ties"), own("Losses") + own("Resigns"));
        }
        Figure("SCORE_WINS", Counter("Wins"), keys.Named("WinRate", "Percentile"));
        Streaks();
        DuelStreaks();
        Leagues();
        // Each bucket also counts the plays of the higher buckets.
        const int from50 = own("Words.ScoreBuckets.Fifty");
        const int from40 = std::max(own("Words.ScoreBuckets.Forty"), from50);
        const int from30 = std::max(own("Words.ScoreBuckets.Thirty"), from40);
        for (auto [label, count] : {std::pair{"SCORE_WORDS_30", from30 - from40},
                 {"SCORE_WORDS_40", from40 - from50}, {"SCORE_WORDS_50", from50}}) {
            page.Figures.push_back(Make<ScoreFigureModel>(label, count, std::nullopt));
        }
        Figure("SCORE_BINGOS", Counter("BingoWordsPlayed"));
        Word(
            "SCORE_LONGEST_WORD", keys.Named("LongestWord", ""), "Words.Longest", &StatWordPlay::LongestWord);
        LastBingo();
    }

    void LifeTime() const {
        Figure("SCORE_REGULAR_WINS", Counter("Wins"));  // without express games
        Streaks();
        DuelStreaks();
        Leagues();
    }

    void HeadToHead() const {
        auto& record = *compared->HeadToHeadStats;  // Wins are the player's, Losses the other player's wins
        auto add = [&](const char* label, int own, int other) {
            page.Figures.push_back(Make<ScoreFigureModel>(label, std::max(own, 0), std::max(other, 0)));
        };
        add("SCORE_WINS", record.Wins, record.Losses);
        add("SCORE_POINTS", record.TotalScore, record.OpponentTotalScore);
        add("SCORE_AVERAGE_WORD", record.AvgMoveScore, record.OpponentAvgMoveScore);
        add("SCORE_LONGEST_STREAK", record.LongestWinStreak, record.LongestLosingStreak);
        add("SCORE_CURRENT_STREAK", record.CurrentWinStreak, record.CurrentLosingStreak);
    }

    void DailyPuzzle() const {
        auto named = [](auto stat) -> Measure {
            return [stat](auto& of) { return (ProfileStats(*of.Stats).*stat)(); };
        };
        const Measure mastered = named(&ProfileStats::DailyPuzzleMastered);
        const Measure pieces = named(&ProfileStats::DailyPuzzlePieces);
        if (!Any(mastered) && !Any(pieces)) return;
        Figure("SCORE_PUZZLES_MASTERED", mastered);
        Figure("SCORE_PUZZLE_PIECES", pieces);
        Figure("SCORE_CURRENT_STREAK", named(&ProfileStats::DailyPuzzleStreak));
    }

    void Collections() const {
        if (!Service<ICollectionsService>()->FeatureEnabled()) return;
        Figure("SCORE_TILES_COLLECTED", [](auto& of) { return of.CountCollectedTiles(); });
        Figure("SCORE_SETS_COMPLETED", Plain("Collections.Completed"));
        Lock({.feature = FeatureLocks::META}, 2);
        Worn("SCORE_WORN_TILE", CommodityKeys::CategoryKeys::Tiles);
        if (!compared && page.Figures.back()->Picture) {
            page.Figures.back()->Opens = NavigationViews::POPUP_VANITY_TILES_INVENTORY;
        }
        Worn("SCORE_WORN_FRAME", "AvatarFrames");
    }
};

}

std::vector<Ref<ScoreCardModel>> LoadScoreCards(const Profile& player, const Profile& compared) {
    std::vector<Ref<ScoreCardModel>> cards;
    auto add = [&](const char* title, const char* icon, void (PageWriter::*write)() const, bool byMode) {
        auto card = Make<ScoreCardModel>();
        card->Title = title;
        card->Icon = icon;
        card->Player = player;
        card->Compared = compared;
        (PageWriter{card->Normal, player, compared, LexaroStats::Page(GameMode::MODERN)}.*write)();

        ScoreCardModel::Page page;
        const PageWriter express{page, player, compared, LexaroStats::Page(GameMode::EXPRESS)};
        if (byMode && express.Any(express.Counter("Words.PlayedCount"))) {
            (express.*write)();
            card->Express = page;
        }
        if (!card->Normal.Figures.empty()) cards.push_back(card);
    };
    if (compared && compared->HeadToHeadStats->GamesPlayed > 0) {
        add("SCORE_HEAD_TO_HEAD", "swords", &PageWriter::HeadToHead, false);
    }
    add("SCORE_WORD_SCORE", "book", &PageWriter::WordScore, true);
    add("SCORE_GAME_SCORE", "trophy", &PageWriter::GameScore, true);
    if (compared) {
        add("SCORE_LIFETIME", "flag", &PageWriter::LifeTime, false);
    } else {
        add("SCORE_MILESTONES", "flag", &PageWriter::Milestones, true);
    }
    add("SCORE_DAILY_PUZZLE", "calendar", &PageWriter::DailyPuzzle, false);
    add("SCORE_COLLECTIONS", "cards", &PageWriter::Collections, false);
    return cards;
}

// ---- The rating ----

namespace {

// Reads one part of the rating from two ratings. Parts and figures that a rating doesn't have count as 0
// points.
template <class Part>
struct PartReader {
    Ref<Part> current, other;
    Ref<ScoreElementModel> model = Make<ScoreElementModel>();

    PartReader(
        const char* label, const char* category, const Ref<Part>& of, const Ref<Part>& ofOther, int maxScore)
        : current(of ? of : Make<Part>()), other(ofOther ? ofOther : Make<Part>()) {
        model->Label = label;
        model->Category = category;
        model->Kpi = current;
        model->Score = {current->Score, maxScore, other->Score};
    }

    template <class K>
    PartReader& Figure(const char* label, Ref<K> Part::* member, const Ref<KpiConfig>& config) {
        if (!config || config->MaxScore <= 0) return *this;
        const Ref<K>& now = (*current).*member;
        const Ref<K>& before = (*other).*member;
        auto& figure = *model->Figures.emplace_back(Make<ScoreElementModel>());
        figure.Label = label;
        figure.Kpi = now ? now : Make<K>();
        figure.Score = {figure.Kpi->Score, config->MaxScore, before ? before->Score : 0};
        figure.Config = config;
        return *this;
    }
};

}

ScoreMeterModel::ScoreMeterModel(
    const ScoreConfig& config, const LexaroScore& score, const LexaroScore& other)
    : ScorePercentile(score.Percentile) {
    auto& classic = *config.ClassicConfig;
    auto& duels = *config.DuelsConfig;
    auto& arena = *config.ArenaConfig;
    auto& cards = *config.CollectionsConfig;
    auto& club = *config.ClubConfig;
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
    Score.MaxValue = std::max(config.MaxScore, 0);
    for (auto& part : Parts) {
        Score.Value = std::min(Score.Value + part->Score.Value, Score.MaxValue);
        Score.PreviousValue = std::min(Score.PreviousValue + part->Score.PreviousValue, Score.MaxValue);
    }
    std::erase_if(Parts, [](auto& part) { return part->Score.MaxValue <= 0; });
}

std::pair<int, int> ScoreMeterModel::RangeOf(int tier) const {
    auto start = [&](int of) { return int(std::nearbyint(float(Score.MaxValue) / NUM_TIERS * float(of))); };
    return {start(tier), tier == NUM_TIERS - 1 ? Score.MaxValue : start(tier + 1) - 1};
}

}
