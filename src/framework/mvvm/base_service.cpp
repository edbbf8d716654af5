/*
 * Starts a service, also repeatedly, and labels its log entries with its class.
 */
#include "framework/mvvm/base_service.h"

namespace Harbix {

void BaseService::Initialize(Answer<> onInitCallback) {
    OnInitCallback = std::move(onInitCallback);
    _isInitialized = true;
    _connections.Clear();
    Init();
}

Text BaseService::FileName() const {
    auto name = TypeName(typeid(*this));
    // Harbix::QuestService becomes QuestService; without a colon, npos + 1 is 0 and the whole name
    // stays.
    return name.substr(name.rfind(':') + 1);
}

LogBuilder BaseService::Log() const {
    return Log::WithDimension("file_name", FileName());
}

LogInfoBuilder BaseService::LogInfo() const {
    auto info = Log::Info();
    if (Log::IsInfoEnabled()) info.WithDimension("file_name", FileName());
    return info;
}

}
