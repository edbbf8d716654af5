// A story of the social feed, which tells what a friend has done or what the player could do.
// SocialStoriesConfig says for each type of story how it is shown and how important it is.
#pragma once
#include "base/order.h"
#include "engine/asset.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/event_promo_service.h"
#include "modes/api/arena_models.h"
#include "spare/records/social_feed.h"

namespace Lexaro {

enum class StoryViewTemplate : int32_t {
    ICON_MESSAGE,
    PERSONAL_BEST,
    AVATAR_WORD_PREFAB,
    GLOBAL_BEST_WORD,
    BINGO,
    DYNAMIC_SOCIAL_STORY,
    IMAGE_TEXT,
    DUELS,
    LOOK_WHO_JOINED,
    ARENA,
    ARENA_DUEL,
    FACEBOOK_CONNECT_FACE_PILE,
    INCENTIVIZED_VIDEO,
    DUELS_WIN_STREAK,
    DUELS_PRIZE_WON,
    VANITY_TILE_UNLOCKED,
    PLACED_TOP_X_IN_GAME,
    GLOBAL_BEST_SCORE,
    SCORED_C,
    JUST_WON,
    RECENTLY_JOINED,
    SCORED_A,
    MATCH_OF_THE_DAY,
    PUSH_NOTIFICATIONS,
    FAVORITE_PAST_OPPONENT,
    SOCIAL_LEADERBOARDS,
};
ENUM_NAMES(StoryViewTemplate, ICON_MESSAGE, PERSONAL_BEST, AVATAR_WORD_PREFAB, GLOBAL_BEST_WORD, BINGO,
    DYNAMIC_SOCIAL_STORY, IMAGE_TEXT, DUELS, LOOK_WHO_JOINED, ARENA, ARENA_DUEL, FACEBOOK_CONNECT_FACE_PILE,
    INCENTIVIZED_VIDEO, DUELS_WIN_STREAK, DUELS_PRIZE_WON, VANITY_TILE_UNLOCKED, PLACED_TOP_X_IN_GAME,
    GLOBAL_BEST_SCORE, SCORED_C, JUST_WON, RECENTLY_JOINED, SCORED_A, MATCH_OF_THE_DAY, PUSH_NOTIFICATIONS,
    FAVORITE_PAST_OPPONENT, SOCIAL_LEADERBOARDS)

// In most names, the first letter is the category.
enum class StoryType : int32_t {
    A_CONNECT_TO_FB,
    A_FAVORITE_OR_FRIEND_NEW_TILESET,
    A_FAVORITE_OR_FRIEND_PLACED_TOP_IN_GAME,
    A_FAVORITE_OR_FRIEND_PLAYED_MUTUAL_FRIEND,
    A_FAVORITE_OR_FRIEND_PROMOTED_TIER,
    A_FAVORITE_OR_FRIEND_WON_A_GAME,
    A_FAVORITE_PAST_OPPONENT,
    A_FRIEND_JOINED_LEXARO,
    A_PUSH_NOTIFICATIONS,
    A_START_MATCH_OF_THE_DAY,
    B_CONNECT_TO_FB,
    B_INVITE_FB_FRIENDS,
    B_PUSH_NOTIFICATIONS,
    B_LEXARO_SELECT,
    C_FAVORITE_OR_FRIEND_PERSONAL_HIGHEST_SCORE,
    C_FAVORITE_OR_FRIEND_PERSONAL_LONGEST_WORD,
    C_FAVORITE_OR_FRIEND_SCORED_BINGO,
    C_FAVORITE_OR_FRIEND_SCORE_X_WORD_Y,
    C_GLOBAL_BEST_GAME_OF_THE_DAY,
    C_GLOBAL_BEST_WORD_OF_THE_DAY,
    C_PLAY_DUELS,
    C_DYNAMIC,
    ACTIVE_ARENA,
    UPCOMING_ARENA,
    ARENA_DUEL,
    C_LOOK_WHO_JOINED,
    B_CONNECT_TO_FB_FACE_PILE,
    B_DUELS_UNLOCKED,
    B_INCENTIVIZED_VIDEO,
    B_GEM_SALE,
    A_GENERIC_INVITE,
    B_GENERIC_INVITE,
    C_GENERIC_INVITE,
    A_DUELS_WIN_STREAK,
    C_DUELS_PRIZE_WON,
    A_INVITE_FB_FRIENDS,
    C_TILE_UNLOCKED,
};
ENUM_NAMES(StoryType, A_CONNECT_TO_FB, A_FAVORITE_OR_FRIEND_NEW_TILESET,
    A_FAVORITE_OR_FRIEND_PLACED_TOP_IN_GAME, A_FAVORITE_OR_FRIEND_PLAYED_MUTUAL_FRIEND,
    A_FAVORITE_OR_FRIEND_PROMOTED_TIER, A_FAVORITE_OR_FRIEND_WON_A_GAME, A_FAVORITE_PAST_OPPONENT,
    A_FRIEND_JOINED_LEXARO, A_PUSH_NOTIFICATIONS, A_START_MATCH_OF_THE_DAY, B_CONNECT_TO_FB,
    B_INVITE_FB_FRIENDS, B_PUSH_NOTIFICATIONS, B_LEXARO_SELECT, C_FAVORITE_OR_FRIEND_PERSONAL_HIGHEST_SCORE,
    C_FAVORITE_OR_FRIEND_PERSONAL_LONGEST_WORD, C_FAVORITE_OR_FRIEND_SCORED_BINGO,
    C_FAVORITE_OR_FRIEND_SCORE_X_WORD_Y, C_GLOBAL_BEST_GAME_OF_THE_DAY, C_GLOBAL_BEST_WORD_OF_THE_DAY,
    C_PLAY_DUELS, C_DYNAMIC, ACTIVE_ARENA, UPCOMING_ARENA, ARENA_DUEL, C_LOOK_WHO_JOINED,
    B_CONNECT_TO_FB_FACE_PILE, B_DUELS_UNLOCKED, B_INCENTIVIZED_VIDEO, B_GEM_SALE, A_GENERIC_INVITE,
    B_GENERIC_INVITE, C_GENERIC_INVITE, A_DUELS_WIN_STREAK, C_DUELS_PRIZE_WON, A_INVITE_FB_FRIENDS,
    C_TILE_UNLOCKED)

struct StoryTemplateConfig {
    SocialEvent Event{};
    SocialStoryCategoryType Category{};
    StoryType Type{};
    StoryViewTemplate Template{};
    int Priority = 0;
    bool IsValid = false;

    static void Describe(PartFields& f);
};

// An asset that lists all types of stories.
struct SocialStoriesConfig final : Asset {
    std::vector<StoryTemplateConfig> TemplateConfigs;

    Ref<SocialStoriesConfig> Clone() const;
    static void Describe(PartFields& f);
};

struct StoryModel : ModelBase {
    const StoryTemplateConfig Kind;
    // The story as the server has sent it. If the client has made the story, only its id, its time and its
    // player are set.
    const Ref<SocialStoryModel> Story;
    const int FriendId = 0;
    const Ref<LexaroArenaModel> Arena;
    const Ref<DynamicEventPromoModel> EventPromoModel;
    int SortOrder = -1;  // unless it is -1, the story is sorted by this number and not by its priority

    StoryModel(const StoryTemplateConfig& kind, Ref<SocialStoryModel> story)
        : Kind(kind), Story(std::move(story)) {}
    StoryModel(const StoryTemplateConfig& kind, int userId, int friendId = 0);
    StoryModel(const StoryTemplateConfig& kind, Ref<LexaroArenaModel> arena);
    StoryModel(const StoryTemplateConfig& kind, Ref<DynamicEventPromoModel> promo);

    bool Equals(const StoryModel& other) const { return Story->Id == other.Story->Id; }
    // Puts the most important stories first, and among these the latest.
    int CompareTo(const StoryModel& other) const {
        if (SortOrder != -1) return Sign(SortOrder <=> other.SortOrder);
        return Sign(std::pair(other.Kind.Priority, other.Story->PublishDate.Ticks()) <=>
            std::pair(Kind.Priority, Story->PublishDate.Ticks()));
    }
    std::string ToString() const;  // for logs; each field has its own line
};

enum class RefreshState : int32_t {
    NONE = 0,
    IDLE = 1,
    LOADING = 2,
    REFRESHING = 3,
    QUEUED_REFRESH = 4,
    RELOAD = 5
};
struct OnRefreshFeedEvent : SingletonEvent<OnRefreshFeedEvent> {
    RefreshState State{};
};

}
