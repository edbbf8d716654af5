// How other games of the platform choose friends, rate players and tell stories of them.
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

// ---- Whom to suggest ----

enum class MatchReasonCategory : int32_t { NONE = 0, SKILL = 1, SPEED = 2, SOCIAL = 3, REWARDED = 4 };
MatchReasonCategory CategoryOf(MatchReason reason);

struct MatchReasonMap : Record {
    ::Lexaro::MatchReason MatchReason{};
    int Value = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The setting with all that it may say: how a list of suggestions is mixed.
struct FriendsMixConfig : FriendsModuleConfig {
    // players of each reason, and how much it weighs
    std::vector<Ref<MatchReasonMap>> ReasonCounts, ReasonWeights;
    int CarouselPercentFriends = 0;
    int MinGamesThisWeekCountForMatchReason = 0;
    int64_t MaxTurnDelayDiffForMatchReason = 0;
    std::optional<int64_t> MinHighGameScoreForMatchReason;
    int FriendMaxActiveOngoingGames = 0;
    int MultiFriendFacebookWeight = 0, MultiFriendAddressBookWeight = 0;

    static Ref<FriendsMixConfig> Default();
    static Ref<FriendsMixConfig> BotConfig();  // for computer players: the reasons alone

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// in a language that nobody plays there are no players
ValidationResult Validate(const LanguageRequest& request);

// ---- What a rating says besides ----

struct BotsScoreConfig {
    int MinIncreasePerUpdate = 0, MaxIncreasePerUpdate = 5;
    int MinScoreClassic = 225, MaxScoreClassic = 275, MinScoreDuels = 75, MaxScoreDuels = 100,
        MinScoreArena = 0, MaxScoreArena = 0;
    int MinScoreCollections = 75, MaxScoreCollections = 95, MinScoreClub = 25, MaxScoreClub = 30;
};

bool IsDecayActive(const ScoreConfig& rating);  // whether anything in it fades
std::vector<Ref<TierConfig>> SingleTier();      // in which everybody is

// ---- Statistics that no game counts here ----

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

Ref<SocialStoryModel> NewStory();                                          // with an id of its own, of now
// the latest first; of one time, by what happened
bool ComesBefore(const SocialStoryModel& one, const SocialStoryModel& other);
Ref<SocialStoryModel> StoryOf(SocialEvent type, int playerId, const GameDetailDto& game, int streak,
    int achievementId, Ref<StatWord> word, std::vector<Ref<StatWord>> allPlayedWords);

// ---- Chat ----

struct ChatRoomNewQuickReactionReceivedEvent {
    Ref<ChatRoomQuickReactionModel> QuickReaction;  // null when this program doesn't know it
    Ref<ChatRoomMessageModel> Message;
};

}
