#include "server/economy/quests.h"

#include "base/strings.h"
#include "match/core/api/records/settings.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/challenges.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/game_day.h"
#include "platform/foundation/milestones.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_state.h"
#include "server/core/content.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"
#include "server/games/opponents.h"
#include "server/players/accounts.h"
#include "server/social/inbox.h"
#include "social/api/records/stat_keys.h"

namespace Lexaro::Server {

namespace {

using Challenges = std::vector<Ref<ChallengeDto>>;
using Prizes = std::vector<Ref<Prize>>;

enum class CollectMode { Milestones, All, AllToInbox };

// ---- The contents of quests.json ----

struct Quest : Record {
    Ref<ChallengeDto> Challenge;
    Text Counts;         // a statistic; if empty, finished tasks are counted
    int Days = 1;        // how long it lasts before it starts again; weeks start on Monday
    bool Once = false;   // it starts on the player's first day, and isn't repeated
    int Level = 0;       // the lowest level at which players get it
    // Of the tasks with the same SortPriority, the player gets one, and the next time another one.
    std::vector<Ref<Quest>> Tasks;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(Quest, Challenge = 1, Counts = 2, Days = 3, Once = 4, Tasks = 5, Level = 6);

// Throws FormatError if the server doesn't count what a quest counts, or if an id isn't unique.
void CheckQuest(const Quest& quest, std::set<int>& ids) {
    if (!quest.Challenge) throw FormatError("each quest and each task needs a Challenge");
    const bool isCounted = quest.Counts.Empty() ||
        std::ranges::count(QuestCounters, LexaroStats::GetRootStat(quest.Counts).View());
    if (!isCounted) {
        throw FormatError(Concat(quest.Challenge->ChallengeId, " counts ", quest.Counts,
            ", which server/economy/quests.h doesn't list"));
    }
    const bool isNew = ids.insert(quest.Challenge->ChallengeId).second;
    if (!isNew) throw FormatError(Concat("two have the ChallengeId ", quest.Challenge->ChallengeId));
    std::set<int> places;  // for each SortPriority, the player gets one task
    for (auto& task : quest.Tasks) {
        CheckQuest(*task, ids);
        places.insert(task->Challenge->SortPriority);
    }
    // Otherwise, the page of the weekly exercise is empty.
    static constexpr size_t DaysOfWeek = 7;
    const bool isForWeek = quest.Challenge->Type == ChallengeType::WEEKLY_EXERCISE;
    if (isForWeek && (places.size() < DaysOfWeek || quest.Challenge->Milestones.size() != DaysOfWeek)) {
        throw FormatError("a weekly exercise needs a task and a milestone for each of 7 days");
    }
}
void CheckQuests(std::vector<Ref<Quest>>& quests) {
    std::set<int> ids;
    for (auto& quest : quests) CheckQuest(*quest, ids);
}

const Content<std::vector<Ref<Quest>>> allQuests{"quests.json", CheckQuests};

bool IsOver(const ChallengeDto& dto) {
    return dto.Expiration <= StartOfDay(DayNumber()) && dto.Extensions <= 0;
}

// ---- The quests of one player ----

void CountOnce(Database& database, int userId, const Text& key) {
    database.Run("INSERT INTO tallies VALUES (?, ?, ?, 1) ON CONFLICT DO UPDATE SET count = count + 1",
        {userId, key, DayNumber()});
}

class QuestLog {
public:
    QuestLog(Database& database, int userId) : _database(database), _userId(userId) {
        std::erase_if(_quests, [level = FindBriefProfile(database, userId)->Level](auto& quest) {
            return quest->Level > level;
        });
    }

    void CatchUp() { CatchUp(FindProfile(_database, _userId)->Stats->UserStats); }
    // Adds what the statistics have gained since the last call to the counts of today.
    void CatchUp(const OrderedMap<Text, int>& statistics);
    Challenges AssignedChallenges();
    Ref<ChallengeDto> FindAssigned(const Text& id);
    bool WasComplete(int challengeId, int firstDay);

    template <class Grant>
    Ref<Response> Collect(const Text& id, std::optional<int> upTo, CollectMode how);
    bool Extend(const Text& id);
    Ref<Error> BuyMilestone(const PurchaseChallengeProgressRequest& request);
    void PostUncollected();

private:
    std::optional<int> SumOfDailyCounts(const Text& key);
    Ref<ChallengeDto> MakeChallenge(const Quest& quest, int firstDay, int endDay);
    int FirstDay(const Quest& quest, int day);
    Challenges MakeRound(const Quest& quest, int firstDay);  // the quest, then its tasks
    Prizes CollectPrizes(const ChallengeDto& dto, std::optional<int> upTo, bool dismiss);
    void PostPrizes(const ChallengeDto& dto, const Prizes& prizes);
    void PostPrizes(LexaroRewardInboxEntryModel entry, const Prizes& prizes);
    void SaveColumn(const Text& id, const char* column, int value);

    Database& _database;
    const int _userId;
    std::vector<Ref<Quest>> _quests = *allQuests;
};

void QuestLog::CatchUp(const OrderedMap<Text, int>& statistics) {
    std::set<Text> keys{"Words.TotalScore", "Wins"};  // for the weekly leaderboards
    for (auto& quest : _quests) {
        keys.insert(quest->Counts);
        for (auto& task : quest->Tasks) keys.insert(task->Counts);
    }
    OrderedMap<Text, int> knownCounts;
    for (auto& row : _database.Run(
             "SELECT key, iif(count BETWEEN 0 AND 2147483647, count, -1) FROM counted WHERE user = ?",
             {_userId})) {
        knownCounts.Set(row[0].As<Text>(), row[1].To<int>());
    }
    const bool isNewcomer = knownCounts.Empty() &&
        _database.Run("SELECT 1 FROM tallies WHERE user = ? LIMIT 1", {_userId}).empty();
    for (auto& key : keys) {
        if (key.Empty()) continue;
        const int newCount = statistics.Get(key);
        const auto oldCount = knownCounts.Find(key);
        if (oldCount && *oldCount >= newCount) continue;
        // What the player did before this statistic was counted belongs to no day.
        int before = 0;
        if (oldCount) {
            before = *oldCount;
        } else if (!isNewcomer) {
            before = SumOfDailyCounts(key).value_or(newCount);
        }
        // -1: the disk has damaged the number, so we can't tell what is new.
        if (before < 0) before = newCount;
        _database.Run(
            "INSERT INTO tallies VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET count = count + ?4",
            {_userId, key, DayNumber(), std::max(newCount - before, 0)});
        _database.Run(
            "INSERT OR REPLACE INTO counted VALUES (?, ?, ?)", {_userId, key, std::max(newCount, before)});
    }
}

// The sum of the daily counts. Older programs didn't store it.
std::optional<int> QuestLog::SumOfDailyCounts(const Text& key) {
    const auto sum =
        _database.Run("SELECT sum(count) FROM tallies WHERE user = ? AND key = ?", {_userId, key})[0][0];
    return sum.None() ? std::nullopt : std::optional(sum.To<int>());
}

Ref<ChallengeDto> QuestLog::MakeChallenge(const Quest& quest, int firstDay, int endDay) {
    auto dto = DeepCopy(quest.Challenge);
    dto->Id = Concat(dto->ChallengeId, "-", firstDay);
    for (auto& row :
        _database.Run("SELECT acknowledged, dismissed, extended FROM challenges WHERE user = ? AND id = ?",
            {_userId, dto->Id})) {
        dto->AcknowledgedProgress = row[0].To<int>();
        if (row[1].To<int>()) dto->RedeemedDate = StartOfDay(row[1].To<int>());
        if (row[2].To<int>()) {
            endDay = row[2].To<int>() + quest.Days;
            dto->Extensions = 0;
        }
    }
    dto->StartDate = StartOfDay(firstDay);
    dto->Expiration = StartOfDay(endDay);
    dto->Progress =
        _database
            .Run(
                "SELECT ifnull(sum(count), 0) FROM tallies WHERE user = ? AND key = ? AND day >= ? AND day < ?",
                {_userId, quest.Counts, firstDay, endDay})[0][0]
            .To<int>();
    return dto;
}

// The first day of the round in which `day` lies.
int QuestLog::FirstDay(const Quest& quest, int day) {
    if (!quest.Once) return day - day % std::max(quest.Days, 1);
    // A quest that was collected keeps its first day. A clock that was behind may have counted something for
    // an earlier day, and with that as its first day, the quest could be collected again.
    const Text prefix = Concat(quest.Challenge->ChallengeId, "-");
    const auto collected = _database.Run(
        "SELECT CAST(substr(id, ?) AS INTEGER) FROM challenges WHERE user = ? AND id GLOB ? AND dismissed > 0 LIMIT 1",
        {int(prefix.Size()) + 1, _userId, prefix + "*"});
    if (!collected.empty()) return collected[0][0].To<int>();
    return _database
        .Run("SELECT ifnull(min(day), ?) FROM tallies WHERE user = ? AND day >= 0",
            {DayNumber(), _userId})[0][0]
        .To<int>();
}

Challenges QuestLog::MakeRound(const Quest& quest, int firstDay) {
    const int days = std::max(quest.Days, 1);
    auto dto = MakeChallenge(quest, firstDay, firstDay + days);
    Challenges challenges{dto};

    std::map<int, std::vector<Ref<Quest>>> choices;
    for (auto& task : quest.Tasks) choices[task->Challenge->SortPriority].push_back(task);
    for (auto& [place, tasks] : choices) {
        // In a weekly exercise, a new task opens each day.
        const int firstDayOfTask =
            firstDay + (dto->Type == ChallengeType::WEEKLY_EXERCISE ? int(dto->Subtasks.size()) : 0);
        const auto& choice = *tasks[size_t(firstDay / days + _userId) % tasks.size()];
        auto task = MakeChallenge(choice, firstDayOfTask, DayNumber(*dto->Expiration));
        task->Type = ChallengeType::SUBTASK;
        if (task->IsComplete()) task->RedeemedDate = task->StartDate;  // only the quest has a prize
        dto->Subtasks.push_back(task->Id);
        dto->Progress = std::min(dto->Progress + task->IsComplete(), dto->Goal);
        challenges.push_back(task);
    }
    return challenges;
}

Challenges QuestLog::AssignedChallenges() {
    Challenges challenges;
    for (auto& quest : _quests) {
        auto isChest = [](auto& dto) { return dto->Type == ChallengeType::POINTS_IN_PERIOD; };
        // The player gets one chest at a time.
        if (isChest(quest->Challenge) && std::ranges::any_of(challenges, isChest)) continue;
        auto round = MakeRound(*quest, FirstDay(*quest, DayNumber()));
        if (!round[0]->RedeemedDate && !IsOver(*round[0])) {
            challenges.insert(challenges.end(), round.begin(), round.end());
        }
    }
    return challenges;
}

Ref<ChallengeDto> QuestLog::FindAssigned(const Text& id) {
    for (auto& dto : AssignedChallenges()) {
        if (dto->Id == id && !dto->RedeemedDate) return dto;
    }
    return nullptr;
}

bool QuestLog::WasComplete(int challengeId, int firstDay) {
    auto quest =
        std::ranges::find(_quests, challengeId, [](auto& quest) { return quest->Challenge->ChallengeId; });
    return quest != _quests.end() && MakeRound(**quest, firstDay)[0]->IsComplete();
}

void QuestLog::SaveColumn(const Text& id, const char* column, int value) {
    _database.Run("INSERT OR IGNORE INTO challenges (user, id) VALUES (?, ?)", {_userId, id});
    _database.Run(Concat("UPDATE challenges SET ", column, " = ? WHERE user = ? AND id = ?").c_str(),
        {value, _userId, id});
}

// Returns the prizes for the milestones that the player has reached since the last call. With `dismiss`, the
// quest is closed, and if it is complete, its own prize is added.
Prizes QuestLog::CollectPrizes(const ChallengeDto& dto, std::optional<int> upTo, bool dismiss) {
    const int reached = std::min(int(dto.Progress), upTo.value_or(int(dto.Progress)));
    const int acknowledged = std::max(reached, int(dto.AcknowledgedProgress));
    Prizes prizes;
    const auto valueOf = [](auto& milestone) { return int(milestone->Milestone); };
    for (auto& milestone :
        Milestones::Reached(dto.Milestones, valueOf, int(dto.AcknowledgedProgress), acknowledged)) {
        prizes.insert(prizes.end(), milestone->Rewards.begin(), milestone->Rewards.end());
    }
    SaveColumn(dto.Id, "acknowledged", acknowledged);
    if (dismiss) SaveColumn(dto.Id, "dismissed", DayNumber());
    if (dismiss && dto.IsComplete()) prizes.insert(prizes.end(), dto.Rewards.begin(), dto.Rewards.end());
    return prizes;
}

void QuestLog::PostPrizes(const ChallengeDto& dto, const Prizes& prizes) {
    if (prizes.empty()) return;
    const bool isChest = dto.Type == ChallengeType::POINTS_IN_PERIOD;
    const char* kind = "ChallengeMilestoneCompleted";
    if (isChest) {
        kind = "DailyPointsChest";
    } else if (dto.IsComplete()) {
        kind = "ChallengeCompleted";
    }
    // The label's text has a placeholder for the goal. The text without "_GOAL" has none.
    auto entry = InboxEntry("challenge-" + dto.Id,
        isChest ? Text("DPC_TITLE") : Text(Replace(dto.Label.View(), "_GOAL", "")), kind);
    entry.StyleId = dto.StyleId;
    PostPrizes(entry, prizes);
}

void QuestLog::PostPrizes(LexaroRewardInboxEntryModel entry, const Prizes& prizes) {
    // Later prizes of the same quest need an entry of their own.
    entry.RewardId = Concat(entry.RewardId, '-', Now().Ticks());
    OrderedMap<Text, int> sums;
    for (auto& prize : prizes) sums[prize->CommodityKey] += prize->Quantity;
    PostToInbox(_database, _userId, entry, sums);
}

Text PostDoubledChest(Database& database, int userId, const Text& id);

// Posts what the player hasn't collected from quests that have ended since the last time. This happens once a
// day. If several quests have ended, their prizes come in a single entry; chests have entries of their own.
void QuestLog::PostUncollected() {
    const Text mark = "posted";  // this row only stores the day of the last time
    const int lastPostDay =
        _database
            .Run("SELECT ifnull(max(dismissed), 0) FROM challenges WHERE user = ? AND id = ?",
                {_userId, mark})[0][0]
            .To<int>();
    if (lastPostDay == DayNumber()) return;
    SaveColumn(mark, "dismissed", DayNumber());
    std::vector<Ref<ChallengeDto>> ended;
    Prizes prizesOfEnded;
    for (auto& quest : _quests) {
        std::set<int> firstDays;
        for (auto& row :
            _database.Run("SELECT DISTINCT day FROM tallies WHERE user = ? AND day >= ? AND count > 0",
                {_userId, FirstDay(*quest, lastPostDay)})) {
            firstDays.insert(FirstDay(*quest, row[0].To<int>()));
        }
        for (int firstDay : firstDays) {
            auto dto = MakeRound(*quest, firstDay)[0];
            if (dto->RedeemedDate || !IsOver(*dto)) continue;
            // An incomplete quest isn't closed. If the clock is ahead, the quest may still go on.
            const auto prizes = CollectPrizes(*dto, std::nullopt, dto->IsComplete());
            if (dto->Type == ChallengeType::POINTS_IN_PERIOD) {
                PostPrizes(*dto, prizes);
            } else if (!prizes.empty()) {
                ended.push_back(dto);
                prizesOfEnded.insert(prizesOfEnded.end(), prizes.begin(), prizes.end());
            }
            if (dto->IsComplete()) PostDoubledChest(_database, _userId, dto->Id);
        }
    }
    if (ended.size() == 1) {
        PostPrizes(*ended[0], prizesOfEnded);
    } else if (!ended.empty()) {
        PostPrizes(InboxEntry("challenges", "FOOTER_QUESTS", "ChallengeCompleted"), prizesOfEnded);
    }
}

template <class Grant>
Ref<Response> QuestLog::Collect(const Text& id, std::optional<int> upTo, CollectMode how) {
    CatchUp();
    auto dto = FindAssigned(id);
    const bool dismiss = how != CollectMode::Milestones;
    if (!dto) return Response::Failure(LexaroErrors::Challenges::NoChallengeFound);
    if (dismiss && !dto->IsComplete()) {
        return Response::Failure(LexaroErrors::Challenges::NotReadyForDismissal);
    }

    Prizes prizes = CollectPrizes(*dto, upTo, dismiss);
    if (how == CollectMode::AllToInbox) PostPrizes(*dto, std::exchange(prizes, {}));
    auto answer = Make<Grant>();
    for (auto& prize : prizes) {
        auto& grant =
            *answer->ChallengeInventoryAdjustments.emplace_back(Make<ChallengeInventoryAdjustmentsDto>());
        grant.ChallengeId = id;
        Trade trade(_database, _userId);
        trade.Give(prize->CommodityKey, prize->Quantity);
        grant.Adjustments = trade.Receipt()->Adjustments;
    }
    return Response::Success<Grant>(answer);
}

// Makes a quest that has run out last for its full length again, from today. This is possible once.
bool QuestLog::Extend(const Text& id) {
    auto dto = FindAssigned(id);
    if (!dto || dto->Extensions <= 0 || dto->Expiration > StartOfDay(DayNumber())) return false;
    SaveColumn(id, "extended", DayNumber());
    return true;
}

// Sells the player the next milestone. The store has a listing with its price.
Ref<Error> QuestLog::BuyMilestone(const PurchaseChallengeProgressRequest& request) {
    using namespace LexaroErrors::Challenges;
    CatchUp();
    auto dto = FindAssigned(request.ChallengeId);
    if (!dto) return NoChallengeFound;
    if (request.Milestone <= dto->Progress) return CannotPurchaseEarnedMilestone;
    if (request.Milestone > dto->Progress + 1) return CannotSkipMilestones;
    auto isForSale = [&](auto& milestone) {
        return milestone->Milestone == request.Milestone && milestone->CanPurchase;
    };
    const auto price =
        Listings().GetListingDebits("ChallengeProgressPurchase", Concat("milestone_", request.Milestone));
    if (std::ranges::none_of(dto->Milestones, isForSale) || price.size() != 1) {
        return MilestoneNotPurchaseable;
    }
    if (!Trade(_database, _userId).TryTake(price[0]->CommodityKey, price[0]->Quantity)) {
        return Errors::Economy::InsufficientFunds;
    }
    auto& quest = *std::ranges::find(
        _quests, dto->ChallengeId, [](auto& quest) { return quest->Challenge->ChallengeId; });
    CountOnce(_database, _userId, quest->Counts);
    return nullptr;
}

}

// Calls `updateCounts`, and tells the client which quests have made progress. When the client hears that a
// quest is complete, it collects the prize by itself, even during a match. So for exercises it is only told
// to ask for the quests again, and the prize waits until the player taps it.
static void SendProgress(Call& call, int userId, bool ofChestAlone, const auto& updateCounts) {
    QuestLog log(call.database, userId);
    OrderedMap<Text, double> before;
    for (auto& dto : log.AssignedChallenges()) before.Set(dto->Id, std::min(dto->Progress, dto->Goal));
    updateCounts(log);
    for (auto& dto : log.AssignedChallenges()) {
        const bool isUnchanged = std::min(dto->Progress, dto->Goal) == before.Get(dto->Id);
        if (isUnchanged || (ofChestAlone && dto->Type != ChallengeType::POINTS_IN_PERIOD)) continue;
        ChallengeUpdatedDomainEvent update;
        update.Challenge = dto;
        const bool waitsForTap =
            dto->Type == ChallengeType::EXERCISE || dto->Type == ChallengeType::WEEKLY_EXERCISE;
        if (waitsForTap && dto->IsComplete()) {
            call.push.Send(userId, ChallengesAssignedDomainEvent());
        } else {
            call.push.Send(userId, update);
        }
    }
}

// Each turn counts for the day on which it was taken. If the players are to get their prizes at the end of a
// match, clients hear only of the daily chest during the match, and ask for all quests when it is over.
void AdvanceQuests(Call& call, const GameDetailDto& game, const std::vector<Ref<ProfileDTO>>& counted) {
    const bool arePrizesDelayed = Settings::MatchPrizesAtItsEnd();
    for (auto& profile : counted) {
        if (FindOpponent(profile->UserId)) continue;
        SendProgress(call, profile->UserId, arePrizesDelayed,
            [&](QuestLog& log) { log.CatchUp(profile->Stats->UserStats); });
        if (arePrizesDelayed && game.IsGameOver()) {
            call.push.Send(profile->UserId, ChallengesAssignedDomainEvent());
        }
    }
}

void CountForQuests(Call& call, int userId, const Text& key) {
    SendProgress(
        call, userId, /*ofChestAlone=*/false, [&](QuestLog&) { CountOnce(call.database, userId, key); });
}

Ref<Response> CollectQuest(Call& call, const Text& id, std::optional<int> upTo) {
    auto row = call.database.Run(
        "SELECT 1 FROM challenges WHERE user = ? AND id = ? AND dismissed > 0", {call.userId, id});
    if (!row.empty()) return Response::Success();
    return QuestLog(call.database, call.userId)
        .Collect<ChallengeDismissResponse>(id, upTo, upTo ? CollectMode::Milestones : CollectMode::All);
}

// ---- Doubled chests ----

static std::vector<Ref<ChallengeDto>> DailyChests() {
    std::vector<Ref<ChallengeDto>> chests;
    for (auto& quest : *allQuests) {
        if (quest->Challenge->Type == ChallengeType::POINTS_IN_PERIOD) chests.push_back(quest->Challenge);
    }
    return chests;
}

namespace {

// Posts the contents of a doubled chest to the inbox, when the chest has been both opened and doubled, in
// whichever order. Returns the id of the inbox entry, or nothing.
Text PostDoubledChest(Database& database, int userId, const Text& id) {
    const Text doubledId = Concat("doubled-", id);
    const auto opened =
        database.Run("SELECT 1 FROM challenges WHERE user = ? AND id = ? AND dismissed > 0", {userId, id});
    if (opened.empty()) return nullptr;
    // This row exists if the chest was doubled. It is dismissed when the contents are posted.
    const bool isDue =
        !database
             .Run(
                 "UPDATE challenges SET dismissed = ? WHERE user = ? AND id = ? AND dismissed = 0 RETURNING id",
                 {DayNumber(), userId, doubledId})
             .empty();
    if (!isDue) return nullptr;
    const auto chests = DailyChests();
    auto chest = std::ranges::find_if(
        chests, [&](auto& each) { return id.View().starts_with(Concat(each->ChallengeId, "-")); });
    if (chest == chests.end()) return nullptr;

    auto entry = InboxEntry(doubledId, "DPC_DOUBLED_TITLE", "DailyPuzzleDailyPointsChest");
    OrderedMap<Text, int> sums;
    for (auto& prize : (*chest)->Rewards) sums[prize->CommodityKey] += prize->Quantity;
    for (auto& milestone : (*chest)->Milestones) {
        for (auto& prize : milestone->Rewards) sums[prize->CommodityKey] += prize->Quantity;
    }
    for (auto& [key, quantity] : sums) entry.Rewards.push_back(LineOf(key, quantity));
    PostToInbox(database, userId, entry);
    return entry.RewardId;
}

}

static void PostDoubledChestAndNotify(Call& call, const Text& id) {
    DailyPuzzleDPCRewardedEvent rewarded;
    rewarded.RewardInboxId = PostDoubledChest(call.database, call.userId, id);
    if (!rewarded.RewardInboxId.Empty()) call.push.Send(call.userId, rewarded);
}

int PlaceOfDoubledChest(int day) {
    const size_t chestCount = DailyChests().size();
    return chestCount == 0 ? 0 : 1 + day % int(chestCount);
}

void DoubleChest(Call& call, int day, int place) {
    const auto chests = DailyChests();
    if (place < 1 || size_t(place) > chests.size()) return;
    const int challengeId = chests[size_t(place) - 1]->ChallengeId;
    // A chest of an earlier day can't be filled any more. It is doubled only if it was full.
    if (day < DayNumber() && !QuestLog(call.database, call.userId).WasComplete(challengeId, day)) {
        return;
    }
    const Text id = Concat(challengeId, "-", day);
    call.database.Run(
        "INSERT OR IGNORE INTO challenges (user, id) VALUES (?, ?)", {call.userId, Concat("doubled-", id)});
    PostDoubledChestAndNotify(call, id);
}

std::vector<int> ExerciseStepsOf(Database& database, int userId) {
    std::vector<int> steps;
    for (auto& quest : *allQuests) {
        if (quest->Challenge->Type != ChallengeType::WEEKLY_EXERCISE) continue;
        for (auto& row : database.Run("SELECT acknowledged FROM challenges WHERE user = ? AND id GLOB ?",
                 {userId, Concat(quest->Challenge->ChallengeId, "-*")})) {
            steps.push_back(row[0].To<int>());
        }
    }
    return steps;
}

void PostUncollectedPrizes(Database& database, int userId) {
    QuestLog(database, userId).PostUncollected();
}

// ---- Routes ----

static Ref<Response> ListChests(Call&) {
    auto manifest = Make<DailyPointsManifestResponse>();
    manifest->Challenges = DailyChests();
    return Response::Success<DailyPointsManifestResponse>(manifest);
}

static Ref<Response> ListQuests(Call& call) {
    QuestLog log(call.database, call.userId);
    log.CatchUp();
    auto answer = Make<ChallengesGetResponse>();
    answer->Challenges = log.AssignedChallenges();
    answer->NextRefill = StartOfDay(DayNumber() + 1);
    return Response::Success<ChallengesGetResponse>(answer);
}

static Ref<Response> AcknowledgeMilestones(Call& call) {
    auto upTo = call.pathArguments.size() > 1 ? ParseNumber<int>(call.pathArguments[1]) : std::nullopt;
    return QuestLog(call.database, call.userId)
        .Collect<ChallengeAcknowledgedResponse>(call.pathArguments[0], upTo, CollectMode::Milestones);
}

template <CollectMode how>
static Ref<Response> DismissQuest(Call& call) {
    auto answer = QuestLog(call.database, call.userId)
                      .Collect<ChallengeDismissResponse>(call.pathArguments[0], std::nullopt, how);
    if (answer->IsSuccess) PostDoubledChestAndNotify(call, call.pathArguments[0]);
    return answer;
}

static Ref<Response> ExtendQuest(Call& call) {
    return QuestLog(call.database, call.userId).Extend(call.pathArguments[0])
        ? ListQuests(call)
        : Response::Failure(LexaroErrors::Challenges::NoChallengeFound);
}

static Ref<Response> PurchaseProgress(Call& call) {
    auto refusal =
        QuestLog(call.database, call.userId).BuyMilestone(*call.Body<PurchaseChallengeProgressRequest>());
    return refusal ? Response::Failure(refusal) : ListQuests(call);
}

Routes QuestRoutes() {
    return {
        {Api::GetPointChests, ListChests, /*isForEverybody=*/true},
        {Api::ListChallenges, ListQuests},
        {Api::AcknowledgeChallenge, AcknowledgeMilestones},
        {Api::AcknowledgeChallengeUpTo, AcknowledgeMilestones},
        {Api::DismissChallenge, DismissQuest<CollectMode::All>},
        {Api::DismissChallengeForVideo, DismissQuest<CollectMode::All>},
        {Api::DismissChallengeToInbox, DismissQuest<CollectMode::AllToInbox>},
        {Api::ExtendChallenge, ExtendQuest},
        {Api::BuyChallengeProgress, PurchaseProgress},
    };
}

}
