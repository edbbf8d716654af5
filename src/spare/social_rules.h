// Rules by which other games of the platform suggest opponents, rate players and write stories about them.
#pragma once
#include "platform/foundation/validation_result.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/friends.h"
#include "social/api/records/friends_config.h"
#include "social/api/records/rating_config.h"
#include "spare/records/social_feed.h"

namespace Lexaro {

struct GameDetailDto;
struct ChatRoomMessageModel;
struct ChatRoomQuickReactionModel;
struct LanguageRequest;

// ---- Suggested opponents ----

enum class MatchReasonCategory : int32_t { NONE = 0, SKILL = 1, SPEED = 2, SOCIAL = 3, REWARDED = 4 };
MatchReasonCategory CategoryOf(MatchReason reason);

struct MatchReasonMap : Record {
    ::Lexaro::MatchReason MatchReason{};
    int Value = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// How a list of suggested opponents is put together. FriendsModuleConfig has the fields that this game uses.
struct FriendsMixConfig : FriendsModuleConfig {
    // For each reason: how many players it suggests, and its weight.
    std::vector<Ref<MatchReasonMap>> ReasonCounts, ReasonWeights;
    int CarouselPercentFriends = 0;
    int MinGamesThisWeekCountForMatchReason = 0;
    int64_t MaxTurnDelayDiffForMatchReason = 0;
    std::optional<int64_t> MinHighGameScoreForMatchReason;
    int FriendMaxActiveOngoingGames = 0;
    int MultiFriendFacebookWeight = 0, MultiFriendAddressBookWeight = 0;

    static Ref<FriendsMixConfig> Default();
    // For suggesting computer players. Apart from the reasons, most fields keep their default values.
    static Ref<FriendsMixConfig> BotConfig();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Fails for a language that isn't offered to players.
ValidationResult Validate(const LanguageRequest& request);

// ---- Ratings ----

// Limits for the ratings of computer players.
struct BotsScoreConfig {
    int MinIncreasePerUpdate = 0, MaxIncreasePerUpdate = 5;
    int MinScoreClassic = 225, MaxScoreClassic = 275, MinScoreDuels = 75, MaxScoreDuels = 100,
        MinScoreArena = 0, MaxScoreArena = 0;
    int MinScoreCollections = 75, MaxScoreCollections = 95, MinScoreClub = 25, MaxScoreClub = 30;
};

// Whether any part of the rating goes down while the player doesn't play.
bool IsDecayActive(const ScoreConfig& rating);
// Returns a single tier to which all players belong.
std::vector<Ref<TierConfig>> SingleTier();

// ---- Statistics that this game doesn't count ----

namespace LexaroStats {
inline Text PlacedInTopNTiers(int tiers) {
    return Concat("Tournaments.PlacedInTop", tiers, "Tiers");
}
inline Text PlacedInTier(int tier) {
    return Concat("Tournaments.PlacedInTier.", tier);
}
inline Text GetWordsPlayedCountKey(GameLocale locale, int length) {
    return Concat(EnumName(locale), '-', length, "-letter-words-played");
}
namespace LastDatePlayed {
inline Text GetLastDatePlayedStatKey(const Text& key) {
    return "LastDatePlayed." + key;
}
}
}

// ---- Stories ----

// Returns a story with a new id and the current time.
Ref<SocialStoryModel> NewStory();
// The latest story comes first. Stories of the same time are ordered by their event.
bool ComesBefore(const SocialStoryModel& one, const SocialStoryModel& other);
// Returns a story about what a player has done in a game.
Ref<SocialStoryModel> StoryOf(SocialEvent type, int playerId, const GameDetailDto& game, int streak,
    int achievementId, Ref<StatWord> word, std::vector<Ref<StatWord>> allPlayedWords);

// ---- Chat ----

struct ChatRoomNewQuickReactionReceivedEvent {
    Ref<ChatRoomQuickReactionModel> QuickReaction;  // null if this version doesn't know the reaction
    Ref<ChatRoomMessageModel> Message;
};

}
