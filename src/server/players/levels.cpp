/*
 * Rewards players for their turns, and lets them claim levels for their stars, as levels.json
 * prescribes. AddStarRewards prepares a game before it starts, and PayTurnRewards later hands out
 * the rewards noted in it. For levels, the profile's Xp decides how far a player may claim, and
 * its Level tells how far they have claimed. ClaimLevels raises Level, pays the rewards and offers
 * a video reward, which ClaimVideoReward gives while that level is still the current one.
 */
#include "server/players/levels.h"

#include "base/numbers.h"
#include "metagame/api/records/achievements.h"
#include "metagame/api/records/progress_routes.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/rack_tiles.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/trade.h"
#include "server/games/opponents.h"
#include "server/players/accounts.h"

namespace Lexaro::Server {

namespace {

struct Level : Record {
    // The total that a player needs for this level, not the difference from the level before. It
    // is compared with the whole Xp.
    int Stars = 0;
    OrderedMap<Text, int> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The file levels.json. For clients, each level is an achievement whose id is the level's number.
struct Ladder : Record {
    // Levels[0] is therefore level 2, and a ladder with 10 entries ends at level 11.
    static constexpr int FirstLevel = 2;  // players begin at level 1
    double StarsPerPoint = 0;
    OrderedMap<Text, int> FriendRewards;
    std::vector<Ref<Level>> Levels;
    int ChestsWaitUntil = 0;  // up to this level, chests wait in the inbox

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(Level, Stars = 1, Rewards = 2);
RECORD(Ladder, StarsPerPoint = 1, Levels = 2, FriendRewards = 3, ChestsWaitUntil = 4);

// The levels must also be listed by rising stars, since ReachedLevel counts the entries that the
// player has enough stars for.
void CheckLevels(Ladder& ladder) {
    if (ladder.Levels.empty()) throw FormatError("Levels: at least one is needed");
}

const Content<Ladder> levelLadder{"levels.json", CheckLevels};

// Level 2 is at index 0. Level 1 would give an index of -1, which becomes huge as size_t, so at()
// throws for it as it does for levels beyond the last.
const Level& LevelNumbered(int level) {
    return *levelLadder->Levels.at(size_t(level - Ladder::FirstLevel));
}

}

// ---- Stars ----

void AddStarRewards(GameDetailDto& game, bool isWithFriend) {
    // The game's data must already contain this parcel. Call this once per game, as each call adds
    // another module.
    GetParcelOrFail<ClassicLexaroDataParcel>(game.Data)->PointsToXpMultiplier = levelLadder->StarsPerPoint;
    game.Config->Modules.push_back(isWithFriend ? "TurnRewardsModule" : "TurnXpRewardsModule");
    if (!isWithFriend) return;
    auto friendRewards = Make<PlayAFriendRewardsDataParcel>();
    for (auto& [key, quantity] : levelLadder->FriendRewards) {
        friendRewards->TurnRewards.push_back(LineOf(key, quantity));
    }
    game.Data.push_back(friendRewards);
}

// The marks for paid turns are kept in the game itself, which isn't stored here. They last only if
// the caller stores the game.
void PayTurnRewards(Database& database, GameDetailDto& game, bool onlyThoseWhoLeft) {
    for (auto& player : game.Players) {
        const auto state = PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game.Data), player->UserId);
        if (onlyThoseWhoLeft && state->Status != LexaroPlayerStatus::Left) continue;
        auto& turnRewards = *state->TurnRewardsModel;
        for (auto& [turn, lines] : turnRewards.TurnRewards) {
            // TryAdd succeeds only for a turn that has no entry yet, so calling this again for the
            // same game pays only newer turns. Turns of computer players are marked as well, but
            // nothing is given for them.
            const bool isNew = turnRewards.RewardsProcessed.TryAdd(turn, Clock::Instance()->ServerTime());
            if (!isNew || FindOpponent(player->UserId)) continue;
            Trade trade(database, player->UserId);
            for (auto& line : lines) trade.Give(line->CommodityKey, line->Quantity);
        }
    }
}

// ---- Levels ----

Ref<AchievementManifestResponseV2> AllLevels() {
    auto manifest = Make<AchievementManifestResponseV2>();
    for (auto& level : levelLadder->Levels) {
        auto achievement = Make<Achievement>();
        // The id follows from the number of achievements added so far: 2 + 0 for the first, 2 + 1
        // for the second.
        achievement->Id = Ladder::FirstLevel + int(manifest->Achievements.size());
        achievement->Type = AchievementType::Level;
        achievement->MetricQuantity = level->Stars;
        manifest->Achievements.push_back(achievement);
    }
    return manifest;
}

// If the levels need 100, 250 and 500 stars, a player with 300 reaches 1 + 2 = level 3. A higher
// level that has been claimed already still counts, even if the ladder now asks for more stars.
int ReachedLevel(const ProfileDTO& profile) {
    int reached = 1;
    for (auto& level : levelLadder->Levels) {
        if (profile.Xp >= level->Stars) ++reached;
    }
    return std::max(reached, profile.Level);
}

static Ref<Response> ListLevels(Call&) {
    return Response::Success<AchievementManifestResponseV2>(AllLevels());
}

static Ref<Response> ListClaimed(Call& call) {
    auto answer = Make<CompletedAchievementsResponse>();
    // Counts down and inserts at the front, so the list is ascending: level 4 gives 2, 3, 4, and
    // level 1 gives an empty list.
    for (int level = FindProfile(call.database, call.userId)->Level; level >= Ladder::FirstLevel; --level) {
        answer->CompletedAchievements.insert(answer->CompletedAchievements.begin(), level);
    }
    return Response::Success<CompletedAchievementsResponse>(answer);
}

// For watching a video, the player gets the level's coins once more.
static Ref<RewardModel> VideoRewardFor(int level) {
    return LineOf<RewardModel>("Coins", LevelNumbered(level).Rewards.Get("Coins"));
}

// At least one level must have been claimed, and RewardsReceived must be complete. The offer lists
// the video's coins first, then the rewards that ClaimLevels has paid. ClaimVideoReward gives only
// the coins.
static void AddVideoOffer(CompleteAchievementsResponse& answer) {
    answer.LevelRewardedAdAchievementId = answer.CompletedAchievements.back();
    answer.LevelRewardedAdRewards = {VideoRewardFor(answer.LevelRewardedAdAchievementId)};
    for (auto& line : answer.RewardsReceived) {
        answer.LevelRewardedAdRewards.push_back(LineOf<RewardModel>(line->CommodityKey, line->Quantity));
    }
}

// The player can get this once, and only for the current level.
static Ref<Response> ClaimVideoReward(Call& call) {
    // An argument that isn't a number becomes 0 and is refused below. So is level 1, which has no
    // entry in the ladder.
    const int level = ParseNumber<int>(call.pathArguments[0]).value_or(0);
    const bool isCurrent =
        level >= Ladder::FirstLevel && level == FindProfile(call.database, call.userId)->Level;
    if (!isCurrent) return Response::Failure(Errors::General::ParameterValidationFailed);
    // A row comes back only if it was inserted. An ignored insert returns nothing, which ends the
    // request before anything is given.
    const auto firstTime = call.database.Run(
        "INSERT OR IGNORE INTO boosted_levels VALUES (?, ?) RETURNING 1", {call.userId, level});
    if (firstTime.empty()) return Response::Failure(Errors::General::ParameterValidationFailed);
    auto answer = Make<LevelUpRewardedAdResponse>();
    auto reward = VideoRewardFor(level);
    answer->Rewards = {Trade(call).Give<GrantedRewardDto>(reward->CommodityKey, reward->Quantity)};
    return Response::Success<LevelUpRewardedAdResponse>(answer);
}

// Levels must be claimed one after the other. Claims that come too early or twice are ignored.
static Ref<Response> ClaimLevels(Call& call) {
    const auto request = call.Body<AchievementCompleteRequest>();
    auto profile = FindProfile(call.database, call.userId);
    auto answer = Make<CompleteAchievementsResponse>();
    // From level 3, the ids 4, 6, 5 claim 4 and 5 if there are enough stars: 6 is skipped, because
    // 5 is next at that point.
    for (int next : request->Ids) {
        if (next != profile->Level + 1 || size_t(next - Ladder::FirstLevel) >= levelLadder->Levels.size()) {
            continue;
        }
        // No later id could succeed, since Level stays as it is and this same level would still be
        // the next one.
        if (profile->Xp < LevelNumbered(next).Stars) break;
        profile->Level = next;
        answer->CompletedAchievements.push_back(next);
    }
    // Claiming nothing is still a success. AddVideoOffer needs at least one claimed level, so it
    // must not be reached from here.
    if (answer->CompletedAchievements.empty()) return Response::Success<CompleteAchievementsResponse>(answer);
    // Some rewards change the stored profile, so it must be saved before them.
    SaveProfile(call.database, *profile);
    Trade trade(call);
    for (int level : answer->CompletedAchievements) {
        for (auto& [key, quantity] : LevelNumbered(level).Rewards) {
            auto& line = *answer->RewardsReceived.emplace_back(trade.Give(key, quantity));
            // Clients open chests at once if they know their ids. Otherwise the chests wait in the inbox.
            if (level <= levelLadder->ChestsWaitUntil) line.CommodityInstanceIds.clear();
        }
    }
    AddVideoOffer(*answer);
    // One event is sent for the whole request, with the last level claimed.
    LevelUpEvent levelUp;
    levelUp.UserId = call.userId;
    levelUp.CurrentLevel = profile->Level;
    call.push.Send(call.userId, levelUp);
    return Response::Success<CompleteAchievementsResponse>(answer);
}

// ListLevels is open to everybody because it uses nothing of the call. The other three need the
// caller's user id.
Routes LevelRoutes() {
    return {
        {Api::GetLevels, ListLevels, /*isForEverybody=*/true},
        {Api::ListClaimedLevels, ListClaimed},
        {Api::ClaimLevels, ClaimLevels},
        {Api::ClaimLevelVideo, ClaimVideoReward},
    };
}

}
