#include "wire/api/records/small_modules.h"

#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/achievements.h"
#include "wire/api/enums/small_modules.h"

namespace Kindrel {

const RecordType UnauthorizedResponse::record = RecordType::Of<UnauthorizedResponse>("UnauthorizedResponse", nullptr, {
    {1, "Type", &UnauthorizedResponse::Type},
    {2, "ExpiresOn", &UnauthorizedResponse::ExpiresOn},
});

const RecordType PresenceDto::record = RecordType::Of<PresenceDto>("PresenceDto", nullptr, {
    {1, "LastActivity", &PresenceDto::LastActivity},
    {2, "Status", &PresenceDto::Status},
});

}
