#include "spare/story_model.h"

#include <gtest/gtest.h>

using namespace Lexaro;

TEST(Stories, TheMostImportantAndTheLatestComeFirst) {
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
