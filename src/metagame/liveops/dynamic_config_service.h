#pragma once
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

// What a component says is replaced from elsewhere than the rules, until a Reset.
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
    void Forget();

    std::map<std::pair<Type, const RecordType*>, Configs> _read;  // of active rules and others
    std::map<Type, Text> _replaced;
    Connections _connections;
};

}
