/*
 * Gives three developer request records their descriptions; each RECORD line stands in the
 * namespace of its struct.
 */
#include "spare/records/devtools.h"

#include "devtools/api/records/diagnostics.h"
#include "spare/records/platform.h"

namespace Harbix {

RECORD(ConsoleUploadRequest, SupportMessage = 1, FileUpload = 2);

}

namespace Lexaro {

RECORD(DebugGameConfigOverrideRequest, Key = 1, Value = 2);
RECORD(DebugSystemConfigOverrideRequest, Category = 1, Name = 2, Value = 3);

}
