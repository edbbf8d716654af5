// The inbox, where prizes, gifts and messages wait until the player claims them. content/server/inbox.json
// has its settings.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct LexaroRewardInboxEntryModel;
}

namespace Lexaro::Server {

// `kind` tells clients how to show the entry, for example "Message" or "LeagueReward". Entries of the kinds
// in GroupTitleOf (inbox.cpp) can be shown together under one title. Entries of a new kind are shown one by
// one, with the picture of an envelope.
LexaroRewardInboxEntryModel InboxEntry(Text rewardId, Text title, Text kind);

// Adds an entry, which is kept for some days from now. Does nothing if the player has ever had an entry with
// the same RewardId.
void PostToInbox(Database& database, int userId, LexaroRewardInboxEntryModel entry);
// Adds an entry with these prizes. If they don't fit in one, it adds several: "ID", "ID-2" and so on.
void PostToInbox(Database& database, int userId, const LexaroRewardInboxEntryModel& entry,
    const OrderedMap<Text, int>& prizes);
// Removes an entry. Returns false if the player has claimed it already, or never had it.
bool WithdrawFromInbox(Database& database, int userId, const Text& rewardId);
// Called when the server's date has moved by `by`. Moves the dates of unclaimed entries that were added since
// `since`.
void MoveInboxDates(Database& database, DateTime since, TimeSpan by);
bool WaitsInInbox(Database& database, int userId, const Text& rewardId);

// Whether these prizes fit in one entry. Its card has room for only a few kinds of prizes, and opening many
// chests or card packs at once would take too long.
bool FitInOneEntry(const OrderedMap<Text, int>& prizes);

}
