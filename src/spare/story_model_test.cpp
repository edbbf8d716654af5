/*
 * Checks how stories are ordered and compared, what identifies a story made by the client, and
 * that a cloned configuration is independent. The first test builds its stories by hand and needs
 * no clock, while the second registers one first because local stories take their date from it.
 */
#include "spare/story_model.h"

#include <gtest/gtest.h>

#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

using namespace Lexaro;

TEST(Stories, AreSortedByPriorityAndThenByDate) {
    auto storyWith = [](int priority, int day, int order = -1) {
        auto story = Make<SocialStoryModel>();
        // The id is made of priority and day, such as "1-9", and leaves out the sort order.
        story->Id = Concat(priority, '-', day);
        story->PublishDate = DateTime(2027, 3, day);
        auto model = Make<StoryModel>(StoryTemplateConfig{.Priority = priority}, story);
        model->SortOrder = order;
        return model;
    };
    // A negative result means that the left story comes first: priority 2 beats 1 although its
    // date is older.
    EXPECT_LT(storyWith(2, 1)->CompareTo(*storyWith(1, 9)), 0);
    EXPECT_LT(storyWith(1, 9)->CompareTo(*storyWith(1, 1)), 0);
    // With a sort order set, 2 comes after 1 in spite of the higher priority.
    EXPECT_GT(storyWith(9, 9, 2)->CompareTo(*storyWith(1, 1, 1)), 0);
    EXPECT_TRUE(storyWith(1, 1)->Equals(*storyWith(1, 1, 4)));
}

TEST(Stories, LocalStoriesAreIdentifiedByTypeOrArena) {
    CommonServiceFactory::Register<IClock, Clock>();
    const StoryTemplateConfig arenas{.Category = SocialStoryCategoryType::C,
        .Type = StoryType::ACTIVE_ARENA,
        .Template = StoryViewTemplate::ARENA,
        .Priority = 4};
    auto room = Make<LexaroArenaModel>();
    room->Name = "Lagoon";
    const StoryModel arena(arenas, room);
    const StoryModel player(arenas, 7, 8);
    const StoryModel other(arenas, 9);
    // Both have the id "ACTIVE_ARENA", although their players are 7 and 9.
    EXPECT_TRUE(player.Equals(other));
    EXPECT_FALSE(player.Equals(arena));
    EXPECT_EQ(arena.Story->Id, "Lagoon");
    const std::string description = player.ToString();
    for (auto* line :
        {"\nUserId7\n", "\nFriendId: 8\n", "\nStoryType: ACTIVE_ARENA\n", "\nTemplate: ARENA\n"}) {
        EXPECT_NE(description.find(line), description.npos) << line;
    }

    SocialStoriesConfig table;
    table.TemplateConfigs = {arenas};
    const auto copy = table.Clone();
    table.TemplateConfigs[0].Priority = 5;
    EXPECT_EQ(copy->TemplateConfigs[0].Priority, 4);
}
