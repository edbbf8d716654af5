#include "spare/story_model.h"

#include <gtest/gtest.h>

#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

using namespace Lexaro;

TEST(Stories, AreSortedByPriorityAndThenByDate) {
    auto story = [](int priority, int day, int order = -1) {
        auto told = Make<SocialStoryModel>();
        told->Id = Concat(priority, '-', day);
        told->PublishDate = DateTime(2027, 3, day);
        auto model = Make<StoryModel>(StoryTemplateConfig{.Priority = priority}, told);
        model->SortOrder = order;
        return model;
    };
    EXPECT_LT(story(2, 1)->CompareTo(*story(1, 9)), 0);
    EXPECT_LT(story(1, 9)->CompareTo(*story(1, 1)), 0);
    EXPECT_GT(story(9, 9, 2)->CompareTo(*story(1, 1, 1)), 0);
    EXPECT_TRUE(story(1, 1)->Equals(*story(1, 1, 4)));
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
    EXPECT_TRUE(player.Equals(other));
    EXPECT_FALSE(player.Equals(arena));
    EXPECT_EQ(arena.Story->Id, "Lagoon");
    const std::string told = player.ToString();
    for (auto* line :
        {"\nUserId7\n", "\nFriendId: 8\n", "\nStoryType: ACTIVE_ARENA\n", "\nTemplate: ARENA\n"}) {
        EXPECT_NE(told.find(line), told.npos) << line;
    }

    SocialStoriesConfig table;
    table.TemplateConfigs = {arenas};
    const auto copy = table.Clone();
    table.TemplateConfigs[0].Priority = 5;
    EXPECT_EQ(copy->TemplateConfigs[0].Priority, 4);
}
