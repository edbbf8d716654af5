// Records about gifts, invitations and suggested players.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"
#include "rules/play/api/enums/game.h"
#include "social/api/enums/invites.h"

namespace Lexaro {

struct BasePlayer;

struct GiftingStatusResponse : Record {
    // Unsigned, while Limit is signed. Convert before comparing them, because a Limit of -1 would
    // turn into 4294967295.
    uint32_t ReceivedGiftsCount = 0;
    // Empty if no reset is due, so test it before showing a countdown.
    std::optional<DateTime> ResetTime;
    int Limit = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SendGiftsRequest : Record {
    // Ids of players; the record neither sorts them nor removes duplicates.
    std::vector<int> RecipientIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The link and the message are separate texts. The subject is for ways of sending that have one,
// such as mail.
struct CreateSocialInviteLinkResponse : Response {
    Text Url;
    Text Message;
    Text MessageSubject;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Names an inbox entry and the opponent by id, so the receiver has to look up both to show them.
struct MatchOfTheDayIncentivizedDomainEvent : Record {
    Text RewardInboxId;
    int OpponentId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SuggestedUsersResponse : Record {
    std::vector<Ref<BasePlayer>> SuggestedUsers;
    // Tells when it is worth asking again; empty if no time was given.
    std::optional<DateTime> NextRefresh;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Trait : Record {
    Text Behavior;
    Text DisplayName;
    Text Description;
    Text NewGameImage;
    Text MainMenuImage;
    // Starts at 0, so an entry whose weight was never set looks the same as one set to 0.
    int Weight = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
