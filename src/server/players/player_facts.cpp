/*
 * Answers what rules ask about a player, mostly with fresh reads from the database, so nothing is
 * remembered between two questions. Simple facts come straight from the profile, while levels,
 * statistics, visits and possessions are worked out by the modules that keep them. Segments are
 * named lists of rules from a content file: to test one, its rules are evaluated, and these can
 * ask this class again. That is why the test for a segment keeps a set for each thread of the
 * names that it is working on.
 */
#include "server/players/player_facts.h"

#include "metagame/api/records/dynamic_content.h"
#include "metagame/api/records/metagame_metadata.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/triggers/api/rules_hold.h"
#include "server/core/content.h"
#include "server/core/packing.h"
#include "server/economy/collections.h"
#include "server/economy/inventory.h"
#include "server/economy/metagame.h"
#include "server/modes/adventures.h"
#include "server/modes/ladders.h"
#include "server/players/accounts.h"
#include "server/players/levels.h"
#include "server/players/players.h"
#include "server/players/statistics.h"

namespace Lexaro::Server {

// Here and in the other methods that read the profile, the player must exist, because the result
// of FindProfile is used without a test for null.
int PlayerFacts::GetPlayerLevel(int userId) {
    return ReachedLevel(*FindProfile(_database, userId));
}
// Settings are the same for all players, so the user's ID is ignored.
Text PlayerFacts::GetGameConfig(int, const Text& key) {
    return Service<ISettings>()->FindSetting(key);
}
DateTime PlayerFacts::GetLastDatePlayed(int userId) {
    return FindProfile(_database, userId)->LastDatePlayed;
}
DateTime PlayerFacts::GetInstallDate(int userId) {
    return FindProfile(_database, userId)->Created.value_or(GetNow());
}
Text PlayerFacts::GetPhotoUrl(int userId) {
    return FindProfile(_database, userId)->PictureUrl;
}
bool PlayerFacts::IsAddressBookConnected(int userId) {
    return FindProfile(_database, userId)->IsAddressBookConnected;
}
bool PlayerFacts::HasAcceptedAdsMopubGdpr(int userId) {
    return FindProfile(_database, userId)->AdsMopubGdpr == AdsMopubGdprStatus::Accepted;
}
bool PlayerFacts::HasDefaultGameMode(int userId, int gameMode) {
    return int(FindProfile(_database, userId)->DefaultGameMode) == gameMode;
}

// The attributes that the server knows. All others are known only to the client.
static const std::map<std::string_view, Value (*)(PlayerFacts& facts, const ProfileDTO& profile)>
    AttributeReaders = {
        {"DaysSinceInstall",
            [](auto& facts, auto& profile) -> Value {
                // Counts full days, rounded down: 47 hours after the installation, the answer is
                // still 1.
                return std::floor((facts.GetNow() - profile.Created.value_or(facts.GetNow())).TotalDays());
            }},
        {"LeagueTier", [](auto&, auto& profile) -> Value { return profile.LeagueTierId; }},
        {"DaysSinceReactivation",
            [](auto&, auto& profile) -> Value { return profile.DaysSinceReengagement; }},
        {"HighestLeagueRank",
            [](auto& facts, auto& profile) -> Value {
                return facts.GetUserStat(profile.UserId, "Leagues.HighestLeague");
            }},
};

// Looks into the same table as GetUserAttribute, so a reader that is added there is known to both.
bool PlayerFacts::HasAttribute(const Text& key) {
    return AttributeReaders.contains(key);
}

Value PlayerFacts::GetUserAttribute(int userId, const Text& key) {
    const auto found = AttributeReaders.find(key);
    if (found == AttributeReaders.end()) return {};
    const auto profile = FindProfile(_database, userId);
    // The readers see only the profile, so this value, which comes from the stored visits, has to
    // be filled in before one is called. The change isn't saved here.
    profile->DaysSinceReengagement = DaysSinceReturn(_database, *profile);
    return found->second(*this, *profile);
}

using Segments = OrderedMap<Text, std::vector<Ref<RuleDto>>>;
static const Content<Segments> segmentsFile{"segments.json"};

bool PlayerFacts::IsUserInSegment(int userId, const Text& segment) {
    const Segments& segments = *segmentsFile;
    if (!segments.Contains(segment)) return false;
    // The rules of a segment may ask for other segments, and so for the same one again.
    thread_local std::set<Text> segmentsInProgress;
    if (!segmentsInProgress.insert(segment).second) {
        // If A asks for B and B for A, the second insertion of A fails, and this ends a recursion
        // that would never end by itself. It must come before the guard below exists, or the
        // refused inner call would remove the entry of the outer one.
        throw InvalidOperation(Concat("Who belongs to ", segment, " depends on who belongs to it"));
    }
    // Removes the segment from `segmentsInProgress` at the end of this function, also if a rule throws.
    std::shared_ptr<void> atEnd(nullptr, [&](void*) { segmentsInProgress.erase(segment); });
    return RulesHold(segments.At(segment), userId);
}

// Evaluates the rules directly, without noting the name as in progress. A circle that starts here
// is still found by IsUserInSegment, just one step later.
std::vector<Text> PlayerFacts::SegmentsOf(int userId) {
    std::vector<Text> names;
    for (auto& [name, rules] : *segmentsFile) {
        if (RulesHold(rules, userId)) names.push_back(name);
    }
    return names;
}

OrderedMap<Text, int> PlayerFacts::GetInventory(int userId) {
    return Inventory(_database).CommoditiesOf(userId);
}
bool PlayerFacts::GetEnoughCoins(int userId, const CollectionsEnoughCoinsRuleParams& asked) {
    return CanDrawTile(_database, userId, asked.CoinType == CoinType::MASTER_COINS);
}

int PlayerFacts::GetTreeclimbCurrentLevel(int userId, const TreeclimbLevelRuleParams& asked) {
    switch (asked.TreeclimbType) {
        case TreeclimbType::DUELS: return DuelsStep(_database, userId);
        case TreeclimbType::GAUNTLET: return GauntletStep(_database, userId);
        case TreeclimbType::ADVENTURES: return AdventureLevel(_database, userId);
    }
    return 0;
}

Value PlayerFacts::GetUserStat(int userId, const Text& key) {
    // This number is calculated from the player's collections, so it must be answered before the
    // stored statistics are searched.
    if (key == "Collections.Completed") return CompletedSetCount(_database, userId);
    return PlayerStatistics(_database).GetStat(userId, key);
}

// How many copies of the object make it complete, if one isn't enough.
static std::optional<int> AmountToComplete(const Ref<BaseMetadata>& metadata) {
    if (auto card = metadata.As<CardMetadata>()) return card->AmountToComplete;
    if (auto shard = metadata.As<CollectibleShardMetadata>()) return shard->AmountToComplete;
    if (auto shard = metadata.As<CollectibleSkinShardMetadata>()) return shard->AmountToComplete;
    if (auto experience = metadata.As<BoardXpMetadata>()) return experience->AmountToComplete;
    return {};
}

std::optional<MetagameObjectFacts> PlayerFacts::GetMetagameObject(int userId, const Text& key) {
    const auto object = FindMetagameObject(key);
    if (!object) return std::nullopt;
    // The status is a function because working it out updates the object's state, which should
    // happen only if a rule asks for it. It captures the database and not `this`, so it may
    // outlive this PlayerFacts, but not the database.
    return MetagameObjectFacts{Inventory(_database).CommodityCount(userId, key),
        AmountToComplete(object->Metadata), [&database = _database, userId, object] {
            return UpdateObjectState(database, userId, *object)->Status;
        }};
}

Ref<UserFeatureStatsDto> PlayerFacts::DynamicContentStats(int userId, int featureId) {
    auto rows =
        _database.Run("SELECT stats FROM feature_stats WHERE user = ? AND feature = ?", {userId, featureId});
    auto stats = UnpackStoredOrNew<UserFeatureStatsDto>(rows);
    // Statistics that were just created don't have the IDs yet, so they are set in either case.
    stats->UserId = userId;
    stats->FeatureId = featureId;
    return stats;
}

}
