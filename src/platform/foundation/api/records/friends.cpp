#include "platform/foundation/api/records/friends.h"

#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"
#include "wire/api/records/small_modules.h"

namespace Kindrel {

const RecordType BlockListIdsResponse::record = RecordType::Of<BlockListIdsResponse>("BlockListIdsResponse", nullptr, {
    {1, "Ids", &BlockListIdsResponse::Ids},
});

const RecordType BlockListRequest::record = RecordType::Of<BlockListRequest>("BlockListRequest", nullptr, {
    {1, "BuddyId", &BlockListRequest::BuddyId},
    {2, "BuddyName", &BlockListRequest::BuddyName},
});

}
