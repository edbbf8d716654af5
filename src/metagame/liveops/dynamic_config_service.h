#pragma once
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

class DynamicConfigService final : public IDynamicConfigService {
public:
    DynamicConfigService();

private:
    using Configs = std::vector<Ref<DynamicConfigModel>>;

    Configs Read(Type type, const RecordType& record, bool onlyActive) override;
    void Forget();

    std::map<std::pair<Type, const RecordType*>, Configs> _read;  // of active rules and others
    Connections _connections;
};

}
