#include "spare/records/devtools.h"

#include "devtools/api/records/diagnostics.h"
#include "spare/records/platform.h"

namespace Harbix {

const RecordType ConsoleUploadRequest::record = RecordType::Of<ConsoleUploadRequest>("ConsoleUploadRequest", nullptr, {
    {1, "SupportMessage", &ConsoleUploadRequest::SupportMessage},
    {2, "FileUpload", &ConsoleUploadRequest::FileUpload},
});

}

namespace Lexaro {

const RecordType DebugGameConfigOverrideRequest::record = RecordType::Of<DebugGameConfigOverrideRequest>("DebugGameConfigOverrideRequest", nullptr, {
    {1, "Key", &DebugGameConfigOverrideRequest::Key},
    {2, "Value", &DebugGameConfigOverrideRequest::Value},
});

const RecordType DebugSystemConfigOverrideRequest::record = RecordType::Of<DebugSystemConfigOverrideRequest>("DebugSystemConfigOverrideRequest", nullptr, {
    {1, "Category", &DebugSystemConfigOverrideRequest::Category},
    {2, "Name", &DebugSystemConfigOverrideRequest::Name},
    {3, "Value", &DebugSystemConfigOverrideRequest::Value},
});

}
