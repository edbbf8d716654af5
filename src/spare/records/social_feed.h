// Records for the social feed, which shows stories about friends. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "spare/records/social_feed_enums.h"

namespace Kindrel {

// Belongs to Kindrel, so it is declared here and not next to StatWord.
struct LineItemAdjustmentDto;

}

namespace Lexaro {

struct StatWord;

struct FlaggedStoryClaimResponse : Record {
    std::vector<Ref<LineItemAdjustmentDto>> Reward;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialFeedRequest : Record {
    Text FacebookAccessToken;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// One flat struct serves for every value of Event, with no subtypes. Members that a story doesn't
// set keep their starting values, so a score of 0 can't be told from a score that was never given.
struct SocialStoryModel : Record {
    Text Id;
    int PublisherId = 0;
    DateTime PublishDate;
    SocialEvent Event{};
    Text GameId;
    ::Lexaro::GameLocale GameLocale{};
    ::Lexaro::GameType GameType{};
    int GameTierId = 0;
    int GameOpponentId = 0;
    int SelfScore = 0;
    int OpponentScore = 0;
    Ref<StatWord> Word;
    int StreakCount = 0;
    int AchievementId = 0;
    Text CommodityKey;
    int RelatedPlayerId = 0;
    int Position = 0;
    std::vector<Ref<StatWord>> PlayedWords;
    int TurnScore = 0;
    Text StyleId;
    std::vector<int> GameOpponentsId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialFeedResponse : Response {
    std::vector<Ref<SocialStoryModel>> Stories;
    std::optional<DateTime> LastResetTime;
    // A single unsigned number and not a list of story ids, so it can't be searched for
    // SocialStoryModel::Id, which is text.
    uint32_t ClaimedStories = 0;
    // Optional like LastResetTime, and independent of it: either can be present without the other,
    // so test each one.
    std::optional<DateTime> NextResetTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
