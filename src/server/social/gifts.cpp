// Gifts that players send to their friends, who find them in the inbox. content/server/friend_gift.json says
// what is in them.
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/game_day.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "server/social/blocks.h"
#include "server/social/contacts.h"
#include "server/social/inbox.h"
#include "social/api/records/gift_routes.h"

namespace Lexaro::Server {

namespace {

struct FriendGift : Record {
    int MostADay = 0;  // how many gifts a player can receive
    Ref<LexaroRewardInboxEntryModel> Entry;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(FriendGift, MostADay = 1, Entry = 2);

void CheckGift(FriendGift& gift) {
    if (!gift.Entry) throw FormatError("it needs an Entry, which friends find in the inbox");
}

const Content<FriendGift> friendGift{"friend_gift.json", CheckGift};

// The beginning of the ids of all gifts that were sent today.
Text TodaysGiftsId() {
    return Concat("gift-", Today().Format("yyyy-MM-dd"), '-');
}

int CountGiftsReceivedToday(Database& database, int userId) {
    return database
        .Run("SELECT count(*) FROM inbox WHERE user = ? AND id LIKE ?", {userId, TodaysGiftsId() + "%"})[0][0]
        .To<int>();
}

}

static Ref<Response> SendGifts(Call& call) {
    static constexpr size_t MaxReceivers = 1000;
    const auto request = call.Body<SendGiftsRequest>();
    for (int userId : request->RecipientIds | std::views::take(MaxReceivers)) {
        const bool isFriend = IsFavorite(call, userId) || IsContact(call.database, call.userId, userId);
        if (!isFriend || !IsPerson(userId) || HasBlocked(call.database, userId, call.userId)) continue;
        if (CountGiftsReceivedToday(call.database, userId) >= friendGift->MostADay) continue;
        auto entry = *friendGift->Entry;
        // The inbox takes an id only once, so a friend can send one gift a day.
        entry.RewardId = Concat(TodaysGiftsId(), call.userId);
        entry.ReferenceId = Concat(call.userId);
        PostToInbox(call.database, userId, entry);
    }
    return Response::Success();
}

static Ref<Response> RespondWithStatus(Call& call) {
    auto answer = Make<GiftingStatusResponse>();
    answer->ReceivedGiftsCount = uint32_t(CountGiftsReceivedToday(call.database, call.userId));
    answer->ResetTime = StartOfDay(DayNumber() + 1);
    answer->Limit = friendGift->MostADay;
    return Response::Success<GiftingStatusResponse>(answer);
}

Routes GiftRoutes() {
    return {{Api::SendGifts, SendGifts}, {Api::GetGiftingStatus, RespondWithStatus}};
}

}
