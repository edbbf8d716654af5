#include "server/modes/leagues.h"

#include <random>

#include "app/startup/api/records/settings.h"
#include "base/numbers.h"
#include "metagame/api/records/progression.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/settings.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/arena_routes.h"
#include "modes/api/records/leagues.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/mode_rules.h"
#include "server/core/content.h"
#include "server/economy/trade.h"
#include "server/games/opponents.h"
#include "server/modes/arenas.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "server/social/inbox.h"

namespace Lexaro::Server {

namespace {

constexpr const char* TrophiesKey = "LexaroTrophies";

struct Tier : Record {
    Ref<LexaroLeagueTierDto> Rules;
    int Least = 0, Most = 0;  // trophies that rivals have at the end; few come close to Most

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Leagues : Record {
    Ref<Server::Calendar> Calendar;
    std::vector<Ref<Tier>> Tiers;  // from the lowest

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(Tier, Rules = 1, Least = 2, Most = 3);
RECORD(Leagues, Calendar = 1, Tiers = 2);

void PrepareLeagues(Leagues& leagues) {
    CheckCalendar(leagues);
    const bool hasRules = std::ranges::all_of(leagues.Tiers, [](auto& tier) { return bool(tier->Rules); });
    if (leagues.Tiers.empty() || !hasRules) {
        throw FormatError("Tiers: at least one league is needed, with Rules");
    }
}

const Content<Leagues> leaguesFile{"leagues.json", PrepareLeagues};

OrderedMap<int, Ref<LexaroLeagueTierDto>> AllTiers() {
    OrderedMap<int, Ref<LexaroLeagueTierDto>> tiers;
    for (int id = 0; auto& tier : leaguesFile->Tiers) tiers.Add(id++, tier->Rules);
    return tiers;
}

// The league of one player. It remains the one of its week until the client asks for the rollover.
class League {
public:
    // Enters the caller in the league of the current round, unless the caller is still in an earlier one.
    explicit League(Call& call);

    Ref<LeagueLeaderboardResponse> Standings() const;
    bool IsOver() const { return _round.IsOver(); }
    Ref<LeagueRolloverResponse> RollOver();
    void SetRivals(int rivalCount, int minTrophies, int maxTrophies);

private:
    const LexaroLeagueTierDto& Rules() const { return *_leagues.Tiers[size_t(_tier)]->Rules; }
    std::vector<Ref<LeaderboardEntry>> MakeRivals() const;
    void ClaimTrophiesInInbox();
    void PostReward(int64_t rank, LeagueRolloverResponse& answer);

    Call& _call;
    const Leagues& _leagues = *leaguesFile;
    int _tier = 0;
    Round _round;
    int _rivalCount = 0, _minTrophies = 0, _maxTrophies = 0;
    // The trophies that the best rivals aim for. More than _maxTrophies if the player won more in the last
    // week.
    int _topGoal = 0;
    bool _hasChosenRivals = false;  // a developer has chosen the rivals, who have all their trophies at once
};

League::League(Call& call) : _call(call) {
    const int current = _leagues.Calendar->Current().Number;
    call.database.Run("INSERT OR IGNORE INTO leagues (user, round) VALUES (?, ?)", {call.userId, current});
    // A round that is still to come was saved while a clock was ahead, or before an edit of the calendar. The
    // player goes on in the current round and keeps the trophies.
    call.database.Run(
        "UPDATE leagues SET round = ? WHERE user = ? AND round > ?", {current, call.userId, current});
    const auto row = call.database.Run(
        "SELECT tier, round, rivals, least, ifnull(most, 0) FROM leagues WHERE user = ?", {call.userId})[0];
    const int chosenRivals = row[2].To<int>();  // 0, unless a developer has chosen them
    const int storedMost = row[4].To<int>();
    _tier = std::clamp(row[0].To<int>(), 0, int(_leagues.Tiers.size()) - 1);
    _round = _leagues.Calendar->RoundNumbered(row[1].To<int>());
    // Most arenas close at the end of the week, and their trophies still count.
    _round.End = _round.End.AddMinutes(MinutesToFinishRounds);
    _hasChosenRivals = chosenRivals > 0;
    const Tier& tier = *_leagues.Tiers[size_t(_tier)];
    _rivalCount = std::min(_hasChosenRivals ? chosenRivals : Rules().TotalPlayers, Rules().TotalPlayers - 1);
    _minTrophies = _hasChosenRivals ? row[3].To<int>() : tier.Least;
    _maxTrophies = _hasChosenRivals ? storedMost : tier.Most;
    _topGoal = std::max(_maxTrophies, storedMost);
}

// The rivals win their trophies at a few moments of the week, the first ones early on. Higher leagues have
// stronger rivals.
std::vector<Ref<LeaderboardEntry>> League::MakeRivals() const {
    static constexpr int PrizeCount = 12;
    static constexpr int PointsStep = 5;  // all trophy prizes are multiples of this
    std::seed_seq seed{_call.userId, _round.Number, _tier};
    std::mt19937 generator(seed);
    auto drawFraction = [&] { return double(generator()) / std::mt19937::max(); };
    double elapsedShare = 1;  // the part of the week that is over
    if (!_hasChosenRivals) {
        elapsedShare = (Now() - _round.Start).TotalSeconds() / (_round.End - _round.Start).TotalSeconds();
    }

    const size_t poolSize = Crowd().size() / 2;
    const size_t poolStart = poolSize * size_t(_tier) / _leagues.Tiers.size();
    std::vector pool(Crowd().begin() + long(poolStart), Crowd().begin() + long(poolStart + poolSize));
    std::vector<Ref<LeaderboardEntry>> rivals;
    while (int(rivals.size()) < _rivalCount && !pool.empty()) {
        const auto rival = pool.begin() + long(generator() % pool.size());
        const double zeal = drawFraction();
        const double trophyGoal = _minTrophies + (_maxTrophies - _minTrophies) * std::pow(zeal, 2) +
            (_topGoal - _maxTrophies) * std::pow(zeal, 8);
        int prizesWon = 0;
        for (int i = 0; i < PrizeCount; ++i) {
            const double moment = drawFraction() * (i == 0 ? 0.1 : 1);
            prizesWon += moment <= elapsedShare;
        }
        auto& entry = *rivals.emplace_back(Make<LeaderboardEntry>());
        entry.UserId = (*rival)->UserId;
        entry.Score = int64_t(std::ceil(trophyGoal * prizesWon / PrizeCount / PointsStep)) * PointsStep;
        pool.erase(rival);
    }
    return rivals;
}

Ref<LeagueLeaderboardResponse> League::Standings() const {
    auto own = Make<LeaderboardEntry>();
    own->UserId = _call.userId;
    own->Score = Trade(_call).CountOf(TrophiesKey);
    auto entries = MakeRivals();
    entries.insert(entries.begin(), own);  // the player wins a tie
    std::erase_if(entries, [](auto& entry) { return entry->Score <= 0; });
    std::ranges::stable_sort(entries, std::greater(), [](auto& entry) { return entry->Score; });
    for (int rank = 0; auto& entry : entries) {
        entry->Rank = ++rank;
        entry->Player = PublicProfile(_call, *FindBriefProfile(_call.database, entry->UserId));
    }

    auto answer = Make<LeagueLeaderboardResponse>();
    answer->Leaderboard = Make<LeaderboardResponse>();
    answer->Leaderboard->Entries = entries;
    // Clients take this for the player's last visit. After a later one, the rollover would already be done.
    answer->LastUpdateBeforeRollover = _round.End;
    answer->Status = Make<LeagueProgressionDto>();
    auto& status = *answer->Status;
    status.Tier = _tier;
    status.Points = own->Score;
    if (own->Score > 0) status.Rank = own->Rank;
    answer->Start = status.StartDate = _round.Start;
    answer->End = status.EndDate = _round.End;
    status.PeriodEnded = IsOver();
    return answer;
}

// Trophies that the player has won but not claimed count for the league that ends. The other prizes
// stay in the inbox.
void League::ClaimTrophiesInInbox() {
    SettleArenas(_call);
    for (auto& row :
        _call.database.Run("SELECT entry FROM inbox WHERE user = ? AND NOT claimed", {_call.userId})) {
        const auto entry = UnpackStored<LexaroRewardInboxEntryModel>(row[0]);
        if (!entry) continue;
        const auto removedCount = std::erase_if(entry->Rewards, [&](auto& line) {
            if (line->CommodityKey == TrophiesKey) Trade(_call).Give(TrophiesKey, line->Quantity);
            return line->CommodityKey == TrophiesKey;
        });
        if (!removedCount) continue;
        _call.database.Run("UPDATE inbox SET entry = ?, claimed = ? WHERE user = ? AND id = ?",
            {Pack(*entry), int(entry->Rewards.empty()), _call.userId, entry->RewardId});
    }
}

void League::PostReward(int64_t rank, LeagueRolloverResponse& answer) {
    auto rankReward =
        std::ranges::find_if(Rules().RankRewards, [&](auto& b) { return rank <= b->RankThreshold; });
    if (rankReward == Rules().RankRewards.end()) return;
    answer.RewardInboxId = Concat("league-", _round.Number, "-", _tier, "-", Now().Ticks());
    auto entry = InboxEntry(answer.RewardInboxId, Rules().Name, "LeagueReward");
    for (auto& prize : (*rankReward)->Rewards) {
        entry.Rewards.push_back(LineOf(prize->CommodityKey, prize->Quantity));
    }
    answer.Rewards = entry.Rewards;
    PostToInbox(_call.database, _call.userId, entry);
}

// Ends the last week in which the player took part, and enters the current one. Weeks in between don't count.
Ref<LeagueRolloverResponse> League::RollOver() {
    ClaimTrophiesInInbox();
    auto answer = Make<LeagueRolloverResponse>();
    answer->Leaderboard = Standings();
    answer->MovedFromLevel = _tier;
    const auto rank = answer->Leaderboard->Status->Rank;
    if (rank) PostReward(*rank, *answer);

    // Classic hides the league. So nobody there is told to win trophies, and nobody goes down.
    const bool isLeagueHidden =
        ModeRules::IsStreamline(FindBriefProfile(_call.database, _call.userId)->DefaultGameMode);
    const bool isDemoted = Rules().Demotions > 0 && !isLeagueHidden &&
        (!rank || *rank > Rules().TotalPlayers - Rules().Demotions);
    const bool isPromoted = !isDemoted && rank && *rank <= Rules().Promotions;
    const int nextTier = std::clamp(_tier + isPromoted - isDemoted, 0, int(_leagues.Tiers.size()) - 1);
    const int points = int(answer->Leaderboard->Status->Points);
    const int topGoal = int(points * 1.25);  // next week, the best rivals try to outdo the player
    _call.database.Run("REPLACE INTO leagues (user, tier, round, most) VALUES (?, ?, ?, ?)",
        {_call.userId, nextTier, _leagues.Calendar->Current().Number, topGoal});
    Trade trade(_call);
    trade.TryTake(TrophiesKey, points);
    const Text frameKey = _leagues.Tiers[size_t(nextTier)]->Rules->VanityFrame;
    if (!frameKey.Empty() && trade.CountOf(frameKey) == 0) trade.Give(frameKey, 1);

    auto profile = FindProfile(_call.database, _call.userId);
    profile->LeagueTierId = nextTier;
    auto& highest = profile->Stats->UserStats["Leagues.HighestLeague"];
    highest = std::max(highest, nextTier);
    SaveProfile(_call.database, *profile);
    answer->CurrentStatus = League(_call).Standings()->Status;
    return answer;
}

void League::SetRivals(int rivalCount, int minTrophies, int maxTrophies) {
    _call.database.Run("UPDATE leagues SET rivals = ?, least = ?, most = ? WHERE user = ?",
        {rivalCount, minTrophies, maxTrophies, _call.userId});
}

}

Ref<LeagueProgressionDto> LeagueTiers::GetCurrentTier(int userId) {
    auto status = Make<LeagueProgressionDto>();
    status->Tier =
        _database.Run("SELECT ifnull(max(tier), 0) FROM leagues WHERE user = ?", {userId})[0][0].To<int>();
    return status;
}

OrderedMap<int, Ref<LexaroLeagueTierDto>> LeagueTiers::GetAllTiers() {
    return AllTiers();
}

// ---- Routes ----

static Ref<Response> GetLeagueTiers(Call&) {
    auto manifest = Make<LeagueTiersManifest>();
    manifest->Tiers = AllTiers();
    return Response::Success<LeagueTiersManifest>(manifest);
}

static Ref<Response> GetLeagueStandings(Call& call) {
    return Response::Success<LeagueLeaderboardResponse>(League(call).Standings());
}
static Ref<Response> GetLeagueStatus(Call& call) {
    return Response::Success<LeagueProgressionDto>(League(call).Standings()->Status);
}
static Ref<Response> RollOverNow(Call& call) {
    return Response::Success<LeagueRolloverResponse>(League(call).RollOver());
}
static Ref<Response> RollOverIfDue(Call& call) {
    return League(call).IsOver() ? RollOverNow(call) : Response::Failure(Errors::Leagues::CannotRollover);
}

static int ReadNumber(Call& call, const char* name) {
    return std::clamp(ParseNumber<int>(call.query.Get(name)).value_or(0), 0, 1'000'000);
}

static Ref<Response> GrantTrophies(Call& call) {
    Trade(call).Give(TrophiesKey, ReadNumber(call, "points"));
    return GetLeagueStatus(call);
}

static Ref<Response> FillLeague(Call& call) {
    League(call).SetRivals(
        ReadNumber(call, "numBots"), ReadNumber(call, "minScore"), ReadNumber(call, "maxScore"));
    return GetLeagueStandings(call);
}

template <Ref<Response> (*handler)(Call&)>
static Ref<Response> ForDevelopers(Call& call) {
    return Settings::DeveloperCommandsEnabled() || Settings::InventoryAdjustMayCredit()
        ? handler(call)
        : Response::Failure(Errors::General::Unauthorized);
}

Routes LeagueRoutes() {
    return {
        {Api::ListLeagueTiers, GetLeagueTiers},
        {Api::GetLeagueStandings, GetLeagueStandings},
        {Api::GetLeagueStatus, GetLeagueStatus},
        {Api::RollLeagueOver, RollOverIfDue},
        {Api::DebugLeagueRollover, ForDevelopers<RollOverNow>},
        {Api::DebugLeagueGrant, ForDevelopers<GrantTrophies>},
        {Api::DebugLeagueFill, ForDevelopers<FillLeague>},
    };
}

}
