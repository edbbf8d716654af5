#include "spare/records/social_feed.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "spare/records/social_feed_enums.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

const RecordType FlaggedStoryClaimResponse::record = RecordType::Of<FlaggedStoryClaimResponse>("FlaggedStoryClaimResponse", nullptr, {
    {1, "Reward", &FlaggedStoryClaimResponse::Reward},
});

const RecordType SocialFeedRequest::record = RecordType::Of<SocialFeedRequest>("SocialFeedRequest", nullptr, {
    {1, "FacebookAccessToken", &SocialFeedRequest::FacebookAccessToken},
});

const RecordType SocialStoryModel::record = RecordType::Of<SocialStoryModel>("SocialStoryModel", nullptr, {
    {1, "Id", &SocialStoryModel::Id},
    {2, "PublisherId", &SocialStoryModel::PublisherId},
    {3, "PublishDate", &SocialStoryModel::PublishDate},
    {4, "Event", &SocialStoryModel::Event},
    {5, "GameId", &SocialStoryModel::GameId},
    {6, "GameLocale", &SocialStoryModel::GameLocale},
    {7, "GameType", &SocialStoryModel::GameType},
    {8, "GameTierId", &SocialStoryModel::GameTierId},
    {9, "GameOpponentId", &SocialStoryModel::GameOpponentId},
    {10, "SelfScore", &SocialStoryModel::SelfScore},
    {11, "OpponentScore", &SocialStoryModel::OpponentScore},
    {12, "Word", &SocialStoryModel::Word},
    {13, "StreakCount", &SocialStoryModel::StreakCount},
    {14, "AchievementId", &SocialStoryModel::AchievementId},
    {15, "CommodityKey", &SocialStoryModel::CommodityKey},
    {16, "RelatedPlayerId", &SocialStoryModel::RelatedPlayerId},
    {17, "Position", &SocialStoryModel::Position},
    {18, "PlayedWords", &SocialStoryModel::PlayedWords},
    {19, "TurnScore", &SocialStoryModel::TurnScore},
    {20, "StyleId", &SocialStoryModel::StyleId},
    {21, "GameOpponentsId", &SocialStoryModel::GameOpponentsId},
});

const RecordType SocialFeedResponse::record = RecordType::Of<SocialFeedResponse>("SocialFeedResponse", &Response::record, {
    {101, "Stories", &SocialFeedResponse::Stories},
    {102, "LastResetTime", &SocialFeedResponse::LastResetTime},
    {103, "ClaimedStories", &SocialFeedResponse::ClaimedStories},
    {104, "NextResetTime", &SocialFeedResponse::NextResetTime},
});

}
