// The service that reads the configurations in the server's rules.
#pragma once
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

// An event that replaces the data of all components of one type, whatever the rules say. `Reset` ends this.
struct DynamicConfigLPUpdate {
    Text Data;
    DynamicComponentType DCType{};
    bool Reset = false;
};

class DynamicConfigService final : public IDynamicConfigService {
public:
    DynamicConfigService();

private:
    using Configs = std::vector<Ref<DynamicConfigModel>>;

    Configs Read(Type type, const RecordType& record, bool onlyActive) override;
    void ResetConfigs();

    // The configurations that have been read, also those of inactive rules.
    std::map<std::pair<Type, const RecordType*>, Configs> _configs;
    std::map<Type, Text> _replacedData;  // the data of DynamicConfigLPUpdate
    Connections _connections;
};

}
