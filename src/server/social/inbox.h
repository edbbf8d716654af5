// What waits for a player to claim it: content/server/inbox.json.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct LexaroRewardInboxEntryModel;
}

namespace Lexaro::Server {

// `kind` says as what it is shown: "Message", "LeagueReward". Those in TitleOfSeveral (inbox.cpp) lie together under one title; an
// entry of a new kind stands alone, and has an envelope.
LexaroRewardInboxEntryModel InboxEntry(Text rewardId, Text title, Text kind);

// A player gets an entry of one RewardId only once, however often it is posted. Its time begins now.
void PostToInbox(Database& database, int userId, LexaroRewardInboxEntryModel entry);
// As many entries as their cards need: "ID", "ID-2" and so on.
void PostToInbox(Database& database, int userId, const LexaroRewardInboxEntryModel& entry,
    const OrderedMap<Text, int>& prizes);
bool WithdrawFromInbox(Database& database, int userId, const Text& rewardId);  // false when he has claimed it
// those that have come since then, when the date has moved by that much
void MoveLetters(Database& database, DateTime since, TimeSpan by);
bool WaitsInInbox(Database& database, int userId, const Text& rewardId);

// Its card has no room for many kinds of prizes, and more than a few chests or packs would take too long to open.
bool FitsAnEntry(const OrderedMap<Text, int>& prizes);

}
