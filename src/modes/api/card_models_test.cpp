/*
 * Checks how the models behind cards and lists derive their state and their order. The tests set
 * fields directly and pass times in or compare models in pairs, so they need no server or screen.
 */
#include <gtest/gtest.h>

#include "metagame/api/quest_model.h"
#include "modes/api/arena_models.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/inbox_model.h"
#include "social/api/social_player_model.h"

using namespace Lexaro;

TEST(CardModels, AnArenaIsUpcomingThenActiveThenExpired) {
    using enum LexaroArenaModel::ArenaGameStates;
    // The room is open from hour 0 to hour 5. Hour 5 is still active because only a later time
    // counts as past; at hour 6 the rank decides between expired and hidden.
    const struct {
        int hour;  // after the opening
        bool ranked, rewards, closed;
        LexaroArenaModel::ArenaGameStates state;
        int sortIndex;
    } cases[] = {
        {-1, false, false, false, INACTIVE_UPCOMING, 6},
        {0, false, false, false, ACTIVE, 4},
        {5, false, false, false, ACTIVE, 4},
        {6, false, false, false, HIDDEN, 0},
        {6, true, false, false, INACTIVE_EXPIRED, 2},
        {-1, false, true, false, INACTIVE_REWARDS, 2},
        {1, true, true, true, HIDDEN, 0},
    };
    const DateTime opening = DateTime::UtcNow();
    for (auto& given : cases) {
        SCOPED_TRACE(given.hour);
        // Each case needs a new model, because a hidden room keeps its old sort index. The
        // expected 0 is the initial value.
        LexaroArenaModel arena;
        arena.StartsOn = opening;
        arena.ExpiresOn = opening + TimeSpan::FromHours(5);
        // The round ends with the room, so ActiveRound is true up to hour 5, even in the upcoming
        // and hidden cases.
        arena.RoundExpiresOn = arena.ExpiresOn;
        arena.HasRank = given.ranked;
        arena.HasRewards = given.rewards;
        arena.IsFinialized = given.closed;

        arena.Update(opening + TimeSpan::FromHours(given.hour));
        EXPECT_EQ(arena.GameState, given.state);
        EXPECT_EQ(arena.SortIndex, given.sortIndex);
        EXPECT_EQ(arena.CanPlay, given.state == ACTIVE);
        EXPECT_EQ(arena.ActiveRound, given.hour <= 5);
    }
}

TEST(CardModels, RankedArenasAndNewMessagesComeFirst) {
    LexaroArenaModel ranked, important, plain;
    ranked.HasRank = true;
    // Template, sort index and times are equal here, so the rank is compared before the priority,
    // and 9 beats 0.
    important.Priority = 9;
    EXPECT_LT(ranked.CompareTo(important), 0);
    EXPECT_LT(important.CompareTo(plain), 0);

    InboxModel newer, older;
    newer.CreatedOn = DateTime::UtcNow();
    EXPECT_LT(newer.CompareTo(older), 0);
    // The sort index outweighs the date, so the newer message now falls behind.
    newer.SortIndex = 1;
    EXPECT_GT(newer.CompareTo(older), 0);

    SocialPlayerModel heading(SocialPlayerModel::Templates::INVITE_HEADER, "");
    SocialPlayerModel player(Make<LexaroPlayerModel>(7, "Ann"));
    EXPECT_LT(player.CompareTo(heading), 0);
    EXPECT_EQ(heading.CompareTo(heading), 0);
    // Sort indices of 0 and 1 reverse the order in which the player came before the heading.
    heading.SortIndex = 0;
    player.SortIndex = 1;
    EXPECT_GT(player.CompareTo(heading), 0);
}

TEST(CardModels, AQuestsStateFollowsItsMilestonesAndParent) {
    CommonServiceFactory::Register<IClock, Clock>();
    QuestModel quest;
    quest.ProgressModel->ProgressGoal = 10;
    // Milestones 0 and 2 are complete. The expected share is still 0.25, one of four, so it isn't
    // a plain count of completed milestones.
    for (bool complete : {true, false, true, false}) {
        quest.Milestones.emplace_back(Make<QuestMilestoneModel>())->IsComplete = complete;
    }

    EXPECT_EQ(quest.MilestonePercent(), 0.25f);
    EXPECT_FALSE(quest.RewardState());
    // Milestone 2 is complete, so giving it a reward is enough to turn RewardState on.
    quest.Milestones[2]->Reward = {"gift", "ui/common.ab"};
    EXPECT_TRUE(quest.RewardState());

    EXPECT_EQ(quest.VisualState(), QuestModel::VisualStates::ENABLED);
    quest.IsParentComplete = true;
    EXPECT_EQ(quest.VisualState(), QuestModel::VisualStates::EXPIRED);
    // Progress of 10 out of 10 outweighs the completed parent, which alone makes the quest
    // expired.
    quest.ProgressModel->Progress = 10;
    EXPECT_EQ(quest.VisualState(), QuestModel::VisualStates::COMPLETE);
}
