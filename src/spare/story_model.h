// A story of the social feed: what a friend has done, or what there is to do. Its view and its weight come from a table.
#pragma once
#include "base/order.h"
#include "framework/mvvm/model_base.h"
#include "spare/records/social_feed.h"

namespace Lexaro {

enum class StoryViewTemplate : int32_t {
    ICON_MESSAGE, PERSONAL_BEST, AVATAR_WORD_PREFAB, GLOBAL_BEST_WORD, BINGO, DYNAMIC_SOCIAL_STORY, IMAGE_TEXT, DUELS, LOOK_WHO_JOINED, ARENA, ARENA_DUEL,
    FACEBOOK_CONNECT_FACE_PILE, INCENTIVIZED_VIDEO, DUELS_WIN_STREAK, DUELS_PRIZE_WON, VANITY_TILE_UNLOCKED, PLACED_TOP_X_IN_GAME, GLOBAL_BEST_SCORE, SCORED_C,
    JUST_WON, RECENTLY_JOINED, SCORED_A, MATCH_OF_THE_DAY, PUSH_NOTIFICATIONS, FAVORITE_PAST_OPPONENT, SOCIAL_LEADERBOARDS,
};

struct StoryTemplateConfig {
    SocialEvent Event{};
    SocialStoryCategoryType Category{};
    StoryViewTemplate Template{};
    int Priority = 0;
};

struct StoryModel : ModelBase {
    const StoryTemplateConfig Kind;
    const Ref<SocialStoryModel> Story;  // as the server told it
    int SortOrder = -1;                 // another than by priority

    StoryModel(const StoryTemplateConfig& kind, Ref<SocialStoryModel> story) : Kind(kind), Story(std::move(story)) {}

    bool Equals(const StoryModel& other) const { return Story->Id == other.Story->Id; }
    int CompareTo(const StoryModel& other) const {  // the most important first, and of those the latest
        if (SortOrder != -1) return Sign(SortOrder <=> other.SortOrder);
        return Sign(std::pair(other.Kind.Priority, other.Story->PublishDate.Ticks()) <=> std::pair(Kind.Priority, Story->PublishDate.Ticks()));
    }
};

}
