/*
 * Checks how the current run follows from the time, which quests need activation, and that keys
 * survive being written and parsed.
 */
#include "spare/quest_rules.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(QuestRules, ARepeatingQuestStartsANewRunEachPeriod) {
    const DateTime start(2024, 6, 1);
    QuestDto quest;
    EXPECT_FALSE(GetRecurrenceDate(quest, start));
    quest.Repeatable = true;
    quest.EnableDate = start;
    // There is no period yet, so nine days later it is still the first run.
    EXPECT_EQ(GetRecurrenceDate(quest, start.AddDays(9)), start);
    quest.Objectives = {Make<ActiveCommodityObjective>()};
    EXPECT_TRUE(RequiresActivation(quest));
    quest.RecurrencePeriod = TimeSpan::FromDays(1);
    // The period makes the quest recurring, and that outweighs the active objective.
    EXPECT_FALSE(RequiresActivation(quest));
    // Before the start, run 0 is given; at 48 hours exactly, run 2 begins.
    for (auto [hours, run] : {std::pair{-5, 0}, {23, 0}, {30, 1}, {48, 2}}) {
        EXPECT_EQ(GetRecurrenceDate(quest, start.AddHours(hours)), start.AddDays(run)) << hours;
    }
}

TEST(QuestRules, KeysContainTheRunAndMilestone) {
    const auto key = QuestRunKey::Of("daily", DateTime(2024, 6, 1, 12), "m1");
    EXPECT_EQ(key.ToText(), "daily@m1@20240601120000");
    EXPECT_EQ(QuestRunKey::Parse(key.ToText())->Milestone, "m1");
    EXPECT_EQ(QuestRunKey::Parse("daily@20240601120000")->Run, "20240601120000");
    // Without an '@' there is no run to read.
    EXPECT_FALSE(QuestRunKey::Parse("daily"));

    QuestMilestone milestone;
    milestone.Id = "id";
    milestone.RequiredValue = 3;
    // The maximum isn't above 3, so the id stands alone.
    EXPECT_EQ(StepsOf(milestone), (std::vector<std::pair<Text, int>>{{"id", 3}}));
    milestone.RequiredValueMax = 5;
    EXPECT_EQ(StepsOf(milestone), (std::vector<std::pair<Text, int>>{{"id.0", 3}, {"id.1", 4}, {"id.2", 5}}));
    EXPECT_EQ(GetMilestoneKeyAndIteratorFromIteratorKey("id.2"), std::pair(Text("id"), 2));
    EXPECT_EQ(GetMilestoneKeyAndIteratorFromIteratorKey(".5"), std::pair(Text(".5"), -1));
    EXPECT_THROW(GetMilestoneKeyAndIteratorFromIteratorKey("id.x"), FormatError);
}
