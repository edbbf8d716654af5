// Daily chests and quests: content/server/quests.json. Each counts one of a player's statistics over a span of days.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
}

namespace Lexaro::Server {

void AdvanceQuests(Call& call, const GameDetailDto& game);  // once its players' statistics are counted; tells their clients
void CountForQuests(Call& call, int userId, const Text& key);     // one more of what no game counts; tells his client
Ref<Response> CollectQuest(Call& call, const Text& id, std::optional<int> upTo);  // its milestones up to there, or with none the whole: once
void DoubleChest(Call& call, int place);  // of the day's, from 1: what it holds comes to the inbox once more, as soon as it is opened
void PostUncollectedPrizes(Database& database, int userId);  // of those that have ended: to his inbox

}
