// Games against a coach: the coach's advice before each turn, and statistics of how the player has done.
#include "framework/assets/api/records/asset_bundles.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/modes/api/records/puzzle_routes.h"
#include "rules/modes/coach.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/store_front_contexts.h"
#include "server/core/content.h"
#include "server/core/site.h"
#include "server/games/board_games.h"
#include "server/games/game_store.h"
#include "server/games/mode.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

namespace {

// The file content/server/coaching.json.
struct School : Record {
    int TeacherId = 0;  // the user id of the coach
    // How many points a move may be below the best one and still be praised, by level. The first level is the
    // recommended one.
    OrderedMap<Text, int> Levels;
    int FreeBoosts = 0;  // of each type, in each game
    std::vector<int> AggregatedGames;  // the numbers of latest games over which statistics are combined
    OrderedMap<Text, Text> Statistics;  // the ones that players see, with the keys of their labels
    Ref<EducationGlossaryResponse> Glossary;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(School, TeacherId = 1, Levels = 2, FreeBoosts = 3, AggregatedGames = 4, Statistics = 5, Glossary = 6);

void CheckSchool(School& school) {
    if (school.Levels.Empty() || !school.Glossary) throw FormatError("it needs Levels and a Glossary");
}

const Content<School> school{"coaching.json", CheckSchool};

// The coach's texts in the language that the client has asked for, or else in that of the game. If there are
// none, they are English.
Ref<CoachTexts> ReadCoachTexts(const GameDetailDto& game) {
    const auto header = GetParcelOrFail<GameHeaderDataParcel>(game.Data);
    GameLocale locale = ToGameLocale(header->Metadata.Get(CoachLanguageKey).Or(""));
    if (locale == GameLocale::Unknown) locale = *game.GameLocale();
    const std::string language(ToIsoString(locale).View().substr(0, 2));
    auto file = ReadFile(ContentFolder() / "rules" / ("coach." + language + ".json"));
    return FromJson<CoachTexts>(
        AsChars(file ? *file : ReadFile(ContentFolder() / "rules/coach.json").value()), true);
}

// The id of the caller's running game against the coach, or null.
Text FindRunningGameId(Call& call, const School& school) {
    const GameStore games(call.database);
    for (auto& id : games.FindShared(call.userId, school.TeacherId, false)) {
        const auto game = games.Find(id);
        if (game && !game->IsGameOver() && GetParcel<EducationDataParcel>(game->Data)) return id;
    }
    return nullptr;
}

// ---- Statistics ----

using Trackers = std::vector<Ref<EducationStatsTracker>>;

// The statistics of finished games in which the player has made a move, the newest first. Returns as many as
// the longest trend needs.
Trackers FindPastStatistics(Database& database, int userId, const School& school) {
    int longestTrend = 1;  // a new game is compared with the one before
    for (int count : school.AggregatedGames) longestTrend = std::max(longestTrend, count);
    const size_t maxGames = 2 * size_t(longestTrend);
    Trackers past;
    for (auto& row : database.Run("SELECT game_id FROM seats a CROSS JOIN seats b USING (game_id) "
                                  "WHERE a.user = ? AND b.user = ? ORDER BY a.latest DESC",
             {userId, school.TeacherId})) {
        if (past.size() == maxGames) break;
        const auto game = GameStore(database).Find(row[0].As<Text>());
        const auto coaching =
            game && game->IsGameOver() ? GetParcel<EducationDataParcel>(game->Data) : nullptr;
        const auto statistics = coaching ? coaching->Statistics->Current : nullptr;
        if (statistics && statistics->PraisedMoves + statistics->MistakeMoves > 0) past.push_back(statistics);
    }
    return past;
}

// The average statistics of `count` games, after the `skipped` newest ones.
std::vector<Ref<EducationAggregatedStat>> AverageStatistics(const Trackers& past, int skipped, int count) {
    auto averages = EducationStatsTracker().Aggregate();
    auto games = past | std::views::drop(skipped) | std::views::take(count);
    for (auto& game : games) {
        auto stats = game->Aggregate();
        for (size_t i = 0; i < averages.size(); ++i) averages[i]->Value += stats[i]->Value;
    }
    for (auto& stat : averages) {
        stat->Value = games.empty() ? 0 : int(std::lround(double(stat->Value) / double(games.size())));
    }
    return averages;
}

// The statistics of the `count` newest games together, as players see them. Counts are added up, "Best move"
// is the best one of all games, and "Praised in a row at the end" is that of the latest game. Only "Points
// per move" is an average.
std::vector<Ref<EducationAggregatedStat>> CombineStatistics(const Trackers& past, int count) {
    EducationStatsTracker sums;
    for (auto& game : past | std::views::take(count)) {
        sums.BingoCount += game->BingoCount;
        sums.HookCount += game->HookCount;
        sums.BestMoveScore = std::max(sums.BestMoveScore, game->BestMoveScore);
        sums.PraisedMoves += game->PraisedMoves;
        sums.MistakeMoves += game->MistakeMoves;
    }
    if (!past.empty()) sums.PraisedMoveStreak = past.front()->PraisedMoveStreak;
    auto stats = sums.Aggregate();
    stats.front()->Value = AverageStatistics(past, 0, count).front()->Value;  // the points per move
    return stats;
}

// The statistics of the newest games. The trend compares their averages with those of as many games before.
Ref<EducationStatAggregation> CompareWithEarlierGames(const Trackers& past, int count) {
    using enum EducationAggregatedStatProgress;
    auto aggregation = Make<EducationStatAggregation>();
    aggregation->AggregatedGames = count;
    aggregation->AggregatedStats = CombineStatistics(past, count);
    if (std::ssize(past) <= count) return aggregation;  // there are no games to compare with
    const auto averages = AverageStatistics(past, 0, count);
    const auto earlierAverages = AverageStatistics(past, count, count);
    for (size_t i = 0; i < averages.size(); ++i) {
        auto& progress = aggregation->AggregatedStats[i]->Progress;
        if (averages[i]->Value > earlierAverages[i]->Value) {
            progress = Improves;
        } else if (averages[i]->Value < earlierAverages[i]->Value) {
            progress = Worsens;
        } else {
            progress = None;
        }
    }
    return aggregation;
}

// ---- Routes ----

Ref<Response> GetOptions(Call& call) {
    auto options = Make<EducationOptionsResponse>();
    options->ExistingGameId = FindRunningGameId(call, *school);
    options->RecommendedTeacherId = school->TeacherId;
    auto teacher = Make<Teacher>();
    teacher->Player = PublicProfile(call, *FindProfile(call.database, school->TeacherId));
    for (auto& key : school->Levels.Keys()) {
        auto& level = *options->CoachingLevels.emplace_back(Make<CoachingLevel>());
        level.Key = level.Name = key;
        level.Teachers = {teacher};
    }
    return Response::Success<EducationOptionsResponse>(options);
}

Ref<Response> GetGlossary(Call&) {
    auto glossary = DeepCopy(school->Glossary);
    for (auto& category : glossary->Categories) {
        for (auto& topic : category->Topics) {
            topic->TopicLogo = Make<CompressedImageDto>();
            topic->TopicLogo->OriginalUrl = Service<Site>()->PictureAddress("glossary-" + topic->Key);
            for (auto& block : topic->Blocks) {
                if (block->ContentType == EducationGlossaryContentType::Image) {
                    block->Content = Concat(Service<Site>()->url, block->Content);
                }
            }
        }
    }
    return Response::Success<EducationGlossaryResponse>(glossary);
}

Ref<Response> GetStatistics(Call& call) {
    const auto past = FindPastStatistics(call.database, call.userId, *school);
    auto statistics = Make<EducationStatisticsResponse>();
    statistics->LocalizedLabelsByKey = school->Statistics;
    for (int count : school->AggregatedGames) {
        statistics->Aggregations.push_back(CompareWithEarlierGames(past, count));
    }
    return Response::Success<EducationStatisticsResponse>(statistics);
}

// Taking back a move is always free.
void AddCoachedBoosts(GameDetailDto& game, int freeUses) {
    using enum BoostType;
    static constexpr int Unlimited = 1000;
    const int playerId = game.Players.at(0)->UserId;
    auto boosts = Make<BoostsDataParcel>();
    boosts->BoostStorefrontContext = StoreFrontContexts::Education;
    boosts->MaxUsesPerTurn = {
        {EducationWordSpyBoost, 1}, {EducationQuickWordBoost, 1}, {EducationUndoBoost, Unlimited}};
    boosts->MaxUsesPerTurnPerUser.Set(playerId, boosts->MaxUsesPerTurn);
    boosts->BoostsAvailable = boosts->MaxUsesPerTurn.Keys();
    boosts->BoostsAvailablePerUser.Set(playerId, boosts->BoostsAvailable);
    boosts->HintsAvailablePerUser.Set(playerId, {EducationWordSpyBoost, EducationQuickWordBoost});
    boosts->FreebiesLeft[playerId] = {{EducationWordSpyBoost, freeUses}, {EducationQuickWordBoost, freeUses}};
    boosts->FreeBoosts = {EducationUndoBoost};
    game.Data.push_back(boosts);
    game.Config->Modules.push_back("LexaroBoostModule");
}

// Why the caller can't start a game against the coach, or null. A player can have only one at a time.
Ref<Error> WhyGameRefused(Call& call, const LexaroGameCreateRequest& request, int opponentId) {
    const Text level = request.Metadata.Get(CoachingLevelKey);
    if (level.Empty()) return LexaroErrors::Education::MissingCoachingLevel;
    if (!school->Levels.Contains(level)) return LexaroErrors::Education::WrongCoachingLevel;
    if (opponentId != school->TeacherId) return LexaroErrors::Education::TeacherNotAllowed;
    if (!FindRunningGameId(call, *school).Empty()) return LexaroErrors::Education::PendingActiveGame;
    return nullptr;
}

void AddCoachAndBoosts(Database& database, GameDetailDto& game) {
    const Text level = GetParcelOrFail<GameHeaderDataParcel>(game.Data)->Metadata.Get(CoachingLevelKey);
    AddCoach(game, *ReadCoachTexts(game), school->Levels.At(level));
    AddCoachedBoosts(game, school->FreeBoosts);

    auto education = GetParcelOrFail<EducationDataParcel>(game.Data);
    education->CoachingLevelId = level;
    education->Statistics = Make<EducationStatistics>();
    auto& statistics = *education->Statistics;
    statistics.LocalizedLabelsByKey = school->Statistics;
    statistics.VisibleStats = school->Statistics.Keys();
    statistics.Current = Make<EducationStatsTracker>();
    // At the end of the game, the rules compare its statistics with these and replace them.
    statistics.Aggregations = {
        CompareWithEarlierGames(FindPastStatistics(database, game.Players.at(0)->UserId, *school), 1)};
}

void PrepareAdvice(Call&, GameDetailDto& game) {
    if (!game.IsGameOver()) SuggestMoves(game, *ReadCoachTexts(game));
}

Ref<Response> CreateCoachedGame(Call& call, const LexaroGameCreateRequest& request) {
    const auto players = FindPlayers(call, request, 2);
    if (auto refusal = WhyGameRefused(call, request, players.at(1))) return Response::Failure(refusal);
    auto game = NewBoardGame(request, players, GameMode::EDUCATION);
    AddCoachAndBoosts(call.database, *game);
    BeginGame(call, game);
    PrepareAdvice(call, *game);
    return SaveNewGame(call, game);
}

}

const Mode CoachedGames{
    .GameMode = GameMode::EDUCATION,
    .Host = BoardGames,
    .LockKey = "Lock.Education",
    .Create = CreateCoachedGame,
    .AdmitAction = AdmitBoardAction<Posted::InCoachedGames>,
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = PrepareAdvice,
    .PayPlayers = PayForTurnsAndWin,
};

Routes CoachingRoutes() {
    return {
        {Api::GetCoachingOptions, GetOptions},
        {Api::GetCoachingGlossary, GetGlossary},
        {Api::GetCoachingStatistics, GetStatistics},
    };
}

}
