/*
 * Configurations, ratings, statistic keys and stories are checked on records built in memory,
 * without a server. Expected numbers such as 15 and 14 follow the table of reasons in the code
 * under test and have to change along with it.
 */
#include "spare/social_rules.h"

#include <gtest/gtest.h>

#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/players.h"
#include "social/api/records/statistics.h"
#include "spare/records/social.h"

using namespace Lexaro;

TEST(SocialRules, BotsAreNeverSuggestedAsReturningPlayers) {
    const auto people = FriendsMixConfig::Default();
    const auto bots = FriendsMixConfig::BotConfig();
    // These are the 14 reasons for bots plus REENGAGED, which is appended last and so is the entry
    // that the next check reads.
    EXPECT_EQ(people->ReasonCounts.size(), 15u);
    EXPECT_EQ(people->ReasonWeights.back()->Value, 100);
    // This value comes from the base type's defaults, so it shows that they were copied into the
    // configuration.
    EXPECT_EQ(people->RecentlyOnlineMaxAgeHours, 4);
    EXPECT_EQ(bots->ReasonWeights.size(), 14u);
    // BotConfig leaves this optional field empty, whereas Default sets it to 100.
    EXPECT_FALSE(bots->MinHighGameScoreForMatchReason);

    // REENGAGED has no case of its own and reaches SOCIAL through the default.
    EXPECT_EQ(CategoryOf(MatchReason::REENGAGED), MatchReasonCategory::SOCIAL);
    EXPECT_EQ(CategoryOf(MatchReason::MATCH_ME_LIVE), MatchReasonCategory::NONE);
}

TEST(SocialRules, ARatingDecaysIfAnyOfItsPartsDoes) {
    auto rating = ScoreConfig::GenerateDefault();
    EXPECT_TRUE(IsDecayActive(*rating));
    EXPECT_FALSE(IsDecayActive(ScoreConfig()));
    EXPECT_EQ(SingleTier()[0]->Surfaced, 100);
}

TEST(SocialRules, StatisticKeysAreFixedAndLanguagesAreValidated) {
    EXPECT_EQ(LexaroStats::PlacedInTopNTiers(3), "Tournaments.PlacedInTop3Tiers");
    EXPECT_EQ(
        LexaroStats::GetWordsPlayedCountKey(GameLocale::English_US, 7), "English_US-7-letter-words-played");
    LexaroUserStats stats;
    stats.UpdateStats({{"Wins", 2}});
    // "Ties" was never updated and must count as 0, so the sum is just the 2 wins.
    EXPECT_EQ(stats.GetStat("Wins") + stats.GetStat("Ties"), 2);

    LanguageRequest request;
    request.Language = GameLocale::Spanish_MX;
    EXPECT_EQ(Validate(request).Messages, std::vector<Text>{"Language not supported"});
    request.Language = GameLocale::English_US;
    EXPECT_TRUE(Validate(request).IsValid());
}

TEST(SocialRules, StoriesShowBothScoresAndTheNewestComesFirst) {
    GameDetailDto game;
    for (auto [id, score] : {std::pair(7, 300), std::pair(8, 250)}) {
        auto& player = *game.Players.emplace_back(Make<PlayerStateBase>());
        player.UserId = id;
        player.Score = score;
    }
    // Player 8 sits in the second seat, so the story has to swap the seats: 250 is the player's
    // own score and 300 the opponent's.
    auto story = StoryOf(SocialEvent::WON_GAME, /*playerId=*/8, game, /*streak=*/2, /*achievementId=*/0,
        /*word=*/nullptr, /*allPlayedWords=*/{});
    EXPECT_EQ(story->SelfScore, 250);
    EXPECT_EQ(story->OpponentScore, 300);
    EXPECT_EQ(story->GameOpponentId, 7);
    EXPECT_EQ(story->GameLocale, GameLocale::English_US);

    // Only player 7 is left, in the first seat. The opponent's id and score must then be 0.
    game.Players.pop_back();
    story = StoryOf(SocialEvent::WON_GAME, /*playerId=*/7, game, /*streak=*/2, /*achievementId=*/0,
        /*word=*/nullptr, /*allPlayedWords=*/{});
    EXPECT_EQ(story->SelfScore, 300);
    EXPECT_EQ(story->OpponentScore, 0);
    EXPECT_EQ(story->GameOpponentId, 0);

    auto later = NewStory();
    later->PublishDate = story->PublishDate.AddSeconds(1);
    EXPECT_TRUE(ComesBefore(*later, *story));
    // With equal times the event decides, and BINGO_WORDS has to sort before WON_GAME. Checking
    // both directions shows that the order is strict.
    later->PublishDate = story->PublishDate;
    later->Event = SocialEvent::BINGO_WORDS;
    EXPECT_TRUE(ComesBefore(*later, *story));
    EXPECT_FALSE(ComesBefore(*story, *later));
    EXPECT_NE(later->Id, story->Id);
}
