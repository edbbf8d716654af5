#include "platform/foundation/api/records/account_recovery.h"

namespace Kindrel {

const RecordType AccountRecoveryInfo::record = RecordType::Of<AccountRecoveryInfo>("AccountRecoveryInfo", nullptr, {
    {1, "Code", &AccountRecoveryInfo::Code},
});

}
