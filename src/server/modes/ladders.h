// What duels and the gauntlet share: a ladder of steps for each round of a calendar, and a wait after each
// loss. content/server/duels.json and gauntlet.json list the ladders.
#pragma once
#include "modes/api/records/cooldown_bypass.h"
#include "modes/api/records/tree_climb.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/modes/calendar.h"

namespace Lexaro {
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

// ---- The files ----

struct LadderStep : Record {
    OrderedMap<Text, int> Rewards;  // for winning the step
    // Only in the gauntlet:
    int Boards = 1;
    GauntletDifficulty Difficulty = GauntletDifficulty::Easy;
    bool SafeZone = false;  // the first step of a stage; players who lose don't fall below it
    int KeepGems = 0;  // the price for keeping the position after losing this step

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LadderEvent : Record {
    Text Name, StyleId, AssetName;
    std::vector<Ref<LadderStep>> Steps;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LadderFile : Record {
    Ref<Server::Calendar> Calendar;
    int CooldownMinutes = 0;
    std::vector<Ref<LadderEvent>> Events;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

void PrepareLadder(const Text& list, LadderFile& file);  // called when the file is read

class Climb;

struct LadderKind {
    const char* Name;  // the prefix of its keys
    const Content<LadderFile>& File;
    const char* InboxTitle;  // of its inbox entries
    const Setting<Ref<SegmentedCooldownConfig>>& WaitPrices;  // for ending a wait early
    const char* VideoStorefront;
    const char* CharmGroup;
    bool BanksAtSafeZones;  // false: won steps can't be lost
    double HoursToFinish;  // how long after the end of a ladder its last game still counts
    // Called if a game is still running after the ladder has ended.
    void (*EndGame)(Call& call, Climb& climb);
};

// ---- One player on one ladder ----

struct ClimbState : Record {
    int Position = 0;  // the number of steps won
    int Acknowledged = 0;  // the position that the player has seen
    int WinStreak = 0;
    std::vector<int> Claimed;  // steps whose rewards were claimed, from 1
    std::optional<DateTime> NextEntry;  // when the wait after a loss ends
    Text GameId;  // the game that can still change the position
    bool PendingLoss = false;  // the player has to pay for the position or fall back
    OrderedMap<int, Ref<TreeClimbMatch>> Wins;
    Text EventName;  // the event keeps its steps and rewards, even if its round belongs to another one now

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The caller's progress on one ladder. Changes reach the database with Save().
class Climb {
public:
    Climb(Call& call, const LadderKind& kind, const Text& key);  // for a key from the database
    static Climb Current(Call& call, const LadderKind& kind);
    // For a key from a client. Throws CommonException unless it names a round that has begun.
    static Climb FromRequest(Call& call, const LadderKind& kind, const Text& key);

    const Text Key;
    Ref<ClimbState> State;
    void Save() const;

    const LadderEvent& Event() const;
    bool IsOver() const { return _round.IsOver(); }
    int Goal() const { return int(Event().Steps.size()); }
    int SafePosition() const;  // the number of steps that the player can't lose any more
    bool HasCharm() const;  // while a charm is active, the player needn't wait
    void Describe(TreeClimbDto& tree) const;

    // ---- These change State. The caller saves it afterwards. ----

    // If the player still has to wait, takes the price for ending the wait. Throws CommonException if the
    // player can't play now, or has agreed to a lower price.
    void PayForEntry(const LexaroGameCreateRequest& request);
    // Ends the wait for a video ad or with a charm. Throws CommonException if the player has neither.
    void PayAhead(const PayAheadRequest& request);
    void StartCooldown(DateTime since = Now());  // the wait after a loss
    // Gives the player the rewards of these steps, if they are banked and not claimed yet. Throws
    // CommonException if there are none.
    Ref<TreeClimbRewardResponse> ClaimRewards(int firstStep, int lastStep);
    // Posts all such rewards to the player's inbox. If there are any, the player gets `bonus`, too.
    void PostUnclaimedRewards(const std::vector<Ref<LineItemAdjustmentDto>>& bonus = {});

    // Posts the unclaimed rewards of past ladders to the caller's inbox.
    static void PostRewardsOfPastLadders(Call& call, const LadderKind& kind);

private:
    // Marks these steps as claimed, and returns the sum of their rewards. Leaves out steps that the player
    // can still lose, and those that were claimed before.
    OrderedMap<Text, int> CollectRewards(int firstStep, int lastStep);

    Call& _call;
    const LadderKind& _kind;
    const LadderFile& _file;
    Round _round;
};

int PositionOn(const LadderKind& kind, Database& database, int userId);  // the position on the current ladder
int DuelsStep(Database& database, int userId);
int GauntletStep(Database& database, int userId);

}
