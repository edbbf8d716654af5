#include "spare/records/app.h"

#include "app/startup/api/records/client_storage.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

const RecordType FailedActionsMap::record = RecordType::Of<FailedActionsMap>("FailedActionsMap", nullptr, {
    {1, "FailedActions", &FailedActionsMap::FailedActions},
});

}
