// Daily chests and quests: content/server/quests.json. Each counts one of a player's statistics over a span of days.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
struct ProfileDTO;
}

namespace Lexaro::Server {

// What quests and their tasks may count: statistics of the player's, each also of one mode ("Wins.LEXARO.EXPRESS"). By the day
// (table `tallies`) only those are counted that one of them names. What else asks for one adds it to `keys` in QuestLog::CatchUp.
inline constexpr std::string_view QuestCounters[] = {
    "GamesCompleted",
    "Wins",
    "TurnBased.TurnsTaken",
    // letters that score more than 7
    "Words.PlayedCount",
    "Words.TotalScore",
    "TilesPlaced",
    "Letters.ToughCount",
    "BingoWordsPlayed",  // with the whole rack
    // so long, or longer
    "Words.Length.3",
    "Words.Length.4",
    "Words.Length.5",
    "Words.Length.6",
    "Words.Length.7",
    "Words.Length.8",
    "Words.ScoreBuckets.TwentyFive",
    "Words.ScoreBuckets.Thirty",
    "Words.ScoreBuckets.Forty",
    "Words.ScoreBuckets.Fifty",
    "Words.ScoreBuckets.SeventyFive",
    "Words.ScoreBuckets.Hundred",  // turns that score so much, or more
    "PremiumTiles.TotalPlayed",
    "PremiumTiles.TileMultiplier.2",
    "PremiumTiles.TileMultiplier.3",
    "PremiumTiles.WordMultiplier.2",
    "PremiumTiles.WordMultiplier.3",
    "Friends.Invited",
    "Exercise.StepsBought",
};

// after CountStatistics; tells their clients
void AdvanceQuests(Call& call, const GameDetailDto& game, const std::vector<Ref<ProfileDTO>>& counted);
// one more of what no game counts; tells his client
void CountForQuests(Call& call, int userId, const Text& key);
// its milestones up to there, or with none the whole: once
Ref<Response> CollectQuest(Call& call, const Text& id, std::optional<int> upTo);
// of that day's, from 1: what it holds comes to the inbox once more, as soon as it is opened
void DoubleChest(Call& call, DateTime day, int place);
void PostUncollectedPrizes(Database& database, int userId);  // of those that have ended: to his inbox

}
