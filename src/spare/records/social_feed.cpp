/*
 * Defines the record descriptions for the feed's request, for its response with the stories in it,
 * and for the reward of a claimed story.
 */
#include "spare/records/social_feed.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "spare/records/social_feed_enums.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

RECORD(FlaggedStoryClaimResponse, Reward = 1);
RECORD(SocialFeedRequest, FacebookAccessToken = 1);
// GameOpponentId, number 9, and GameOpponentsId, number 21, are different members: a single id and
// a list of ids.
RECORD(SocialStoryModel, Id = 1, PublisherId = 2, PublishDate = 3, Event = 4, GameId = 5, GameLocale = 6,
    GameType = 7, GameTierId = 8, GameOpponentId = 9, SelfScore = 10, OpponentScore = 11, Word = 12,
    StreakCount = 13, AchievementId = 14, CommodityKey = 15, RelatedPlayerId = 16, Position = 17,
    PlayedWords = 18, TurnScore = 19, StyleId = 20, GameOpponentsId = 21);
RECORD(SocialFeedResponse, Stories = 101, LastResetTime = 102, ClaimedStories = 103, NextResetTime = 104);

}
