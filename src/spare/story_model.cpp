/*
 * Builds the stories that the client makes itself, copies the story configuration and prints
 * stories for logs. The constructors for a player, an arena and a promo all go through
 * NewLocalStory and differ in what they use as the id, on which StoryModel::Equals relies.
 */
#include "spare/story_model.h"

#include "engine/parts.h"
#include "platform/foundation/clock.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

void StoryTemplateConfig::Describe(PartFields& f) {
    PART_FIELDS(f, StoryTemplateConfig, Event, Category, Type, Template, Priority, IsValid);
}
void SocialStoriesConfig::Describe(PartFields& f) {
    PART_FIELDS(f, SocialStoriesConfig, TemplateConfigs);
}

Ref<SocialStoriesConfig> SocialStoriesConfig::Clone() const {
    auto copy = Make<SocialStoriesConfig>();
    // Copying the vector copies its entries, so later changes to either table don't reach the
    // other.
    copy->TemplateConfigs = TemplateConfigs;
    return copy;
}

// Returns the story for a StoryModel that the client makes itself.
static Ref<SocialStoryModel> NewLocalStory(Text id, int userId = 0) {
    auto story = Make<SocialStoryModel>();
    story->Id = std::move(id);
    // CompareTo ranks stories of equal priority by this date. The clock service must be registered
    // before a local story is made.
    story->PublishDate = Clock::Instance()->ServerTime();
    story->PublisherId = userId;
    return story;
}

// The id is the name of the type, so two such stories of one type are equal even for different
// players.
StoryModel::StoryModel(const StoryTemplateConfig& kind, int userId, int friendId)
    : Kind(kind), Story(NewLocalStory(EnumName(kind.Type), userId)), FriendId(friendId) {}
// Story is declared before Arena and so is initialized first; the name is read before the pointer
// is moved away. Swapping the two members would break this.
StoryModel::StoryModel(const StoryTemplateConfig& kind, Ref<LexaroArenaModel> arena)
    : Kind(kind), Story(NewLocalStory(arena->Name)), Arena(std::move(arena)) {}
StoryModel::StoryModel(const StoryTemplateConfig& kind, Ref<DynamicEventPromoModel> promo)
    : Kind(kind), Story(NewLocalStory(Concat(promo->FeatureId))), EventPromoModel(std::move(promo)) {}

std::string StoryModel::ToString() const {
    auto& s = *Story;
    std::string text = Concat("Story: \nUniqueId: ", s.Id, "\nCommodityKey: ", s.CommodityKey,
        "\nCategory: ", EnumName(Kind.Category), "\nCreation Time: ", s.PublishDate.Format("M/d/yyyy"),
        "\nArena: ", Arena ? Arena->Name : Text(""), "\nUserId", s.PublisherId,
        "\nOpponentId: ", s.GameOpponentId, "\nFriendId: ", FriendId, "\nGameType: ", EnumName(s.GameType),
        "\nLocale: ", EnumName(s.GameLocale), "\nScore: ", s.SelfScore, "\nOtherScore: ", s.OpponentScore,
        "\nPosition: ", s.Position, "\nPriority: ", Kind.Priority, "\nSortOrder: ", SortOrder,
        "\nTemplate: ", EnumName(Kind.Template), "\nTurnScore: ", s.TurnScore,
        "\nStoryType: ", EnumName(Kind.Type), "\nWord: ", s.Word ? s.Word->Word() : Text(""));
    // The heading appears only if there are words to list.
    if (!s.PlayedWords.empty()) text += "\nWords: ";
    for (auto& word : s.PlayedWords) text += Concat("\n", word->Word());
    return text;
}

}
