/*
 * Gives FailedActionsMap its record description, giving its one field number 1.
 */
#include "spare/records/app.h"

#include "app/startup/api/records/client_storage.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

RECORD(FailedActionsMap, FailedActions = 1);

}
