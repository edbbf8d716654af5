// What duels and the gauntlet have in common: a ladder of steps for each round of a calendar, and a wait after each loss.
// content/server/duels.json and gauntlet.json say which there are.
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

// ---- What the files say ----

struct LadderStep : Record {
    OrderedMap<Text, int> Rewards;  // for winning it
    // In a gauntlet:
    int Boards = 1;
    GauntletDifficulty Difficulty = GauntletDifficulty::Easy;
    bool SafeZone = false;  // a stage begins with it
    int KeepGems = 0;  // what it costs not to fall back after losing it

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

class Climb;

struct LadderKind {
    const char* Name;  // the beginning of its keys
    const Content<LadderFile>& File;
    const char* Title;  // in the inbox
    const Setting<Ref<SegmentedCooldownConfig>>& Prices;  // of what is left of a wait
    const char* VideoStorefront;
    const char* CharmGroup;
    bool BanksAtSafeZones;  // else what is won is safe at once
    void (*EndGame)(Call& call, Climb& climb);  // the one that still ran when the ladder was over
};

// ---- One player on one ladder ----

struct ClimbState : Record {
    int Position = 0, Acknowledged = 0, WinStreak = 0;
    std::vector<int> Claimed;  // steps, from 1
    std::optional<DateTime> NextEntry;
    Text GameId;  // the game that may still move him
    bool PendingLoss = false;
    OrderedMap<int, Ref<TreeClimbMatch>> Wins;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

class Climb {
public:
    Climb(Call& call, const LadderKind& kind, const Text& key);  // one that the server has kept
    static Climb Current(Call& call, const LadderKind& kind);
    // throws CommonException unless it names a round that has begun
    static Climb Asked(Call& call, const LadderKind& kind, const Text& key);

    const Text Key;
    Ref<ClimbState> State;
    void Save() const;

    const LadderEvent& Event() const { return *_round.Of(_file.Events); }
    bool IsOver() const { return _round.IsOver(); }
    int Goal() const { return int(Event().Steps.size()); }
    int Banked() const;  // the steps whose rewards he cannot lose any more
    void Describe(TreeClimbDto& tree) const;

    // ---- These throw CommonException when they refuse; none saves ----

    void Enter(const LexaroGameCreateRequest& request);  // takes the price of what is left of the wait
    void PayAhead(const PayAheadRequest& request);
    void StartCooldown(DateTime since = Now());
    bool HasCharm() const;
    // those of them that he has banked and not claimed yet
    Ref<TreeClimbRewardResponse> Claim(int firstStep, int lastStep);
    void PostUnclaimed(const std::vector<Ref<LineItemAdjustmentDto>>& bonus = {});

    // What he has left behind on the ladders that are over waits in his inbox.
    static void PostUnclaimedOfThePast(Call& call, const LadderKind& kind);

private:
    OrderedMap<Text, int> Take(int firstStep, int lastStep);

    Call& _call;
    const LadderKind& _kind;
    const LadderFile& _file;
    Round _round;
};

int StepOn(const LadderKind& kind, Database& database, int userId);  // of the ladder that stands now
int DuelsStep(Database& database, int userId);
int GauntletStep(Database& database, int userId);

}
