// The configuration with which this program identifies itself to the SDK's services. It is read from
// content/settings/CommonConfig.json.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

enum class BuildType : int32_t { Debug = 0, Production = 1, AdHoc = 2 };
ENUM_NAMES(BuildType, Debug, Production, AdHoc)

struct CommonConfig : Record {
    ::Corvane::BuildType BuildType = ::Corvane::BuildType::Production;
    Text ApiKey;  // sent with the requests to these services
    bool EventPipelineEnabled = false;  // enables EventPredicates

    bool IsProductionMode() const { return BuildType == ::Corvane::BuildType::Production; }
    static const CommonConfig& GetConfig();  // the first call reads the file

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
