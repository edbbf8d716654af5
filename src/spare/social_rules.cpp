/*
 * Rules for suggesting opponents, judging ratings and building stories stand side by side here and
 * share no state. Both suggestion configurations come from one table of reasons, because the
 * general one starts as a copy of the one for bots and adds to it. A story starts with an id and a
 * time, and is then filled from the game as seen by one of its players.
 */
#include "spare/social_rules.h"

#include "base/guid.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/game_queries.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/limit_parcels.h"
#include "social/api/records/players.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

// ---- Whom to suggest ----

MatchReasonCategory CategoryOf(MatchReason reason) {
    using enum MatchReason;
    using enum MatchReasonCategory;
    switch (reason) {
        case TOUGH_OPPONENT:
        case SAME_LEAGUE_TIER:
        case HIGH_GAME_SCORE:
        case SIMILAR_TURN_SCORE: return SKILL;
        case GAMES_THIS_WEEK:
        case SIMILAR_PLAY_PACE:
        case ONLINE_NOW: return SPEED;
        case MATCH_OF_THE_DAY: return REWARDED;
        // These have to be listed, or they would fall through to the default and count as SOCIAL.
        case UNKNOWN:
        case LIVEPVP_ONLINE_NOW:
        case MATCH_ME_LIVE: return NONE;
        // Any reason without a case of its own ends up here, such as REENGAGED or FB_FRIEND. A new
        // reason that belongs elsewhere needs its own case above.
        default: return SOCIAL;
    }
}

RECORD(MatchReasonMap, MatchReason = 1, Value = 2);

using Mix = FriendsMixConfig;
const RecordType Mix::record = RecordType::Of<Mix>("FriendsMixConfig",
    {RECORD_FIELDS(Mix, ReasonCounts = 101, ReasonWeights = 102, CarouselPercentFriends = 103,
        MinGamesThisWeekCountForMatchReason = 104, MaxTurnDelayDiffForMatchReason = 105,
        MinHighGameScoreForMatchReason = 106, FriendMaxActiveOngoingGames = 107,
        MultiFriendFacebookWeight = 108, MultiFriendAddressBookWeight = 109)});

Ref<Mix> Mix::BotConfig() {
    using enum MatchReason;
    // One row holds both numbers of a reason, so the two lists built from it have the same reasons
    // in the same order.
    static constexpr struct {
        MatchReason reason;
        int count, weight;
    } reasons[] = {
        {TOUGH_OPPONENT, 1, 50},
        {SAME_LEAGUE_TIER, 1, 50},
        {HIGH_GAME_SCORE, 2, 100},
        {SIMILAR_TURN_SCORE, 2, 100},
        {GAMES_THIS_WEEK, 2, 100},
        {SIMILAR_PLAY_PACE, 2, 100},
        {ONLINE_NOW, 2, 125},
        {FB_FRIEND, 2, 75},
        {ADDRESS_BOOK_FRIEND, 2, 75},
        {FAVORITE, 2, 75},
        {FRIEND_IS_BACK, 2, 100},
        {FRIEND_RECENTLY_JOINED, 3, 200},
        {FRIEND_OF_FRIEND, 1, 75},
        {RECENTLY_JOINED, 1, 50},
    };
    auto mix = Make<Mix>();
    mix->CarouselPercentFriends = 50;
    auto add = [](auto& list, MatchReason reason, int value) {
        auto& entry = *list.emplace_back(Make<MatchReasonMap>());
        entry.MatchReason = reason;
        entry.Value = value;
    };
    // Each row adds one entry to either list: TOUGH_OPPONENT gets the count 1 and the weight 50.
    // The 14 rows thus give 14 entries in each.
    for (auto& [reason, count, weight] : reasons) {
        add(mix->ReasonCounts, reason, count);
        add(mix->ReasonWeights, reason, weight);
    }
    return mix;
}

Ref<Mix> Mix::Default() {
    auto mix = BotConfig();
    // The cast limits the assignment to the fields of the base type. The reasons and the carousel
    // percentage from BotConfig therefore stay as they are.
    static_cast<FriendsModuleConfig&>(*mix) = *FriendsModuleConfig::Default();
    for (auto* list : {&mix->ReasonCounts, &mix->ReasonWeights}) {
        auto& entry = *list->emplace_back(Make<MatchReasonMap>());
        entry.MatchReason = MatchReason::REENGAGED;
        // The same loop body serves both lists, so the address tells which one is being filled:
        // REENGAGED gets the count 1 and the weight 100, as the fifteenth entry of each.
        entry.Value = list == &mix->ReasonCounts ? 1 : 100;
    }
    mix->MinGamesThisWeekCountForMatchReason = 3;
    mix->MaxTurnDelayDiffForMatchReason = 3;
    mix->MinHighGameScoreForMatchReason = 100;
    mix->FriendMaxActiveOngoingGames = 1;
    mix->MultiFriendFacebookWeight = 50;
    mix->MultiFriendAddressBookWeight = 50;
    return mix;
}

ValidationResult Validate(const LanguageRequest& request) {
    return IsInUse(request.Language) ? ValidationResult()
                                     : ValidationResult().AddError("Language not supported");
}

// ---- Ratings ----

bool IsDecayActive(const ScoreConfig& rating) {
    // All five sections must be set, because they are dereferenced before anything is checked.
    // Only the parts inside them may be null.
    const auto& [classic, duels, arena, collections, club] = std::tie(*rating.ClassicConfig,
        *rating.DuelsConfig, *rating.ArenaConfig, *rating.CollectionsConfig, *rating.ClubConfig);
    // A part counts only if it is listed here, so a new one has to be added by hand or its decay
    // goes unnoticed.
    const Ref<KpiConfig> parts[] = {classic.AverageWordScore, classic.Elo, classic.TurnsTaken,
        classic.BigPlays, duels.AverageWordScore, duels.WinRate, duels.TurnsTaken, duels.BigPlays,
        arena.AverageGameScore, arena.TopPlacements, arena.TrophiesEarned, arena.StarsEarned,
        collections.CardCollection, collections.StandardChests, collections.ThemedChests,
        collections.TilesEarned, collections.AlbumsCompleted, collections.CardCollection_2_0,
        club.ExercisesCompleted, club.TwoLetter, club.TicketSpent, club.PvpPoints};
    // Each condition guards the next against null. A decay of 0 units per period counts as no
    // decay.
    return std::ranges::any_of(
        parts, [](auto& part) { return part && part->Decay && part->Decay->UnitsPerPeriod > 0; });
}

std::vector<Ref<TierConfig>> SingleTier() {
    auto tier = Make<TierConfig>();
    tier->Max = 100;
    tier->Surfaced = 100;
    return {tier};
}

// ---- Stories ----

Ref<SocialStoryModel> NewStory() {
    auto story = Make<SocialStoryModel>();
    story->Id = Guid::New().ToString();
    story->PublishDate = DateTime::UtcNow();
    return story;
}

bool ComesBefore(const SocialStoryModel& one, const SocialStoryModel& other) {
    // Two stories with the same time and event come before each other in neither direction, as
    // std::sort requires of a comparison.
    return one.PublishDate != other.PublishDate ? one.PublishDate > other.PublishDate
                                                : one.Event < other.Event;
}

Ref<SocialStoryModel> StoryOf(SocialEvent type, int playerId, const GameDetailDto& game, int streak,
    int achievementId, Ref<StatWord> word, std::vector<Ref<StatWord>> allPlayedWords) {
    // A place beyond the end of the list gives null, so a game that has no second player yet can
    // still have a story.
    auto seat = [&](size_t place) { return place < game.Players.size() ? game.Players[place] : nullptr; };
    // Only the first seat is compared with the player. Anyone else is taken to sit in the second,
    // so playerId must belong to one of these two. With the players 7 and 8, a story for 8 takes
    // its own score from seat 1 and the opponent's from seat 0.
    const bool isFirst = seat(0) && seat(0)->UserId == playerId;
    const auto self = seat(isFirst ? 0 : 1);
    const auto opponent = seat(isFirst ? 1 : 0);
    const auto arena = GetParcel<SitNGoDataParcel>(game.Data);
    auto story = NewStory();
    story->PublisherId = playerId;
    story->Event = type;
    story->GameId = game.GameId;
    story->GameType = game.GameType;
    story->GameLocale = game.GameLocale().value_or(GameLocale::English_US);
    // Zero stands for a missing value here and in the opponent's fields below, so a score of 0
    // doesn't show whether there was an opponent.
    story->GameTierId = arena ? arena->TierId : 0;
    story->GameOpponentId = opponent ? opponent->UserId : 0;
    story->SelfScore = self ? self->Score : 0;
    story->OpponentScore = opponent ? opponent->Score : 0;
    story->StreakCount = streak;
    story->AchievementId = achievementId;
    story->Word = std::move(word);
    story->PlayedWords = std::move(allPlayedWords);
    return story;
}

}
