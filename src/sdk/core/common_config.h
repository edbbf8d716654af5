// How this program presents itself to the maker's services: content/settings/CommonConfig.json.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

enum class BuildType : int32_t { Debug = 0, Production = 1, AdHoc = 2 };
ENUM_NAMES(BuildType, Debug, Production, AdHoc)

struct CommonConfig : Record {
    ::Corvane::BuildType BuildType = ::Corvane::BuildType::Production;
    Text ApiKey;  // sent with every request to those services
    // conditions may ask what happens in the game: sdk/predicates/event_predicates.h
    bool EventPipelineEnabled = false;

    bool IsProductionMode() const { return BuildType == ::Corvane::BuildType::Production; }
    static const CommonConfig& GetConfig();  // read at the first call

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
