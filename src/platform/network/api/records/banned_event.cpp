#include "platform/network/api/records/banned_event.h"

namespace Kindrel {

const RecordType BannedEvent::record = RecordType::Of<BannedEvent>("BannedEvent", nullptr, {
    {1, "BanType", &BannedEvent::BanType},
    {2, "BannedUntilUtc", &BannedEvent::BannedUntilUtc},
});

}
