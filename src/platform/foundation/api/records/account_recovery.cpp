/*
 * Defines the recovery record's field table, with Code as number 1.
 */
#include "platform/foundation/api/records/account_recovery.h"

namespace Kindrel {

RECORD(AccountRecoveryInfo, Code = 1);

}
