// Quests and daily chests, which content/server/quests.json describes. Each counts one of the player's
// statistics over some days.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
struct ProfileDTO;
}

namespace Lexaro::Server {

// The statistics that quests and their tasks may count. Each also exists for a single mode:
// "Wins.LEXARO.EXPRESS". The table `tallies` has daily counts only of those that a quest or task names. If
// other code needs daily counts of a statistic, add it to `keys` in QuestLog::CatchUp.
inline constexpr std::string_view QuestCounters[] = {
    "GamesCompleted",
    "Wins",
    "TurnBased.TurnsTaken",
    "Words.PlayedCount",
    "Words.TotalScore",
    "TilesPlaced",
    "Letters.ToughCount",  // letters that score more than 7
    "BingoWordsPlayed",  // words that take all tiles of the rack
    // Words of this length or longer.
    "Words.Length.3",
    "Words.Length.4",
    "Words.Length.5",
    "Words.Length.6",
    "Words.Length.7",
    "Words.Length.8",
    // Turns with this score or a higher one.
    "Words.ScoreBuckets.TwentyFive",
    "Words.ScoreBuckets.Thirty",
    "Words.ScoreBuckets.Forty",
    "Words.ScoreBuckets.Fifty",
    "Words.ScoreBuckets.SeventyFive",
    "Words.ScoreBuckets.Hundred",
    "PremiumTiles.TotalPlayed",
    "PremiumTiles.TileMultiplier.2",
    "PremiumTiles.TileMultiplier.3",
    "PremiumTiles.WordMultiplier.2",
    "PremiumTiles.WordMultiplier.3",
    "Friends.Invited",
    "Exercise.StepsBought",
};

// Counts the latest statistics of these players for their quests, and tells their clients. Must be
// called after UpdateStatistics.
void AdvanceQuests(Call& call, const GameDetailDto& game, const std::vector<Ref<ProfileDTO>>& counted);
// Counts one more of something that doesn't happen in games, and tells the player's client.
void CountForQuests(Call& call, int userId, const Text& key);
// Gives the player the prizes for the milestones up to `upTo`, or for the whole quest if that is missing.
// Each prize is given only once.
Ref<Response> CollectQuest(Call& call, const Text& id, std::optional<int> upTo);
// Which of the daily chests the puzzle of this day doubles, from 1. They take turns.
int PlaceOfDoubledChest(int day);
// Doubles a daily chest. `place` is its number among the chests of that day, from 1. When the player has
// opened the chest, its contents come to the inbox once more.
void DoubleChest(Call& call, int day, int place);
// How many steps the player has finished in each weekly exercise.
std::vector<int> ExerciseStepsOf(Database& database, int userId);
// Posts to the inbox what the player hasn't collected from quests that have ended.
void PostUncollectedPrizes(Database& database, int userId);

}
