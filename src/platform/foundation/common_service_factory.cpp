#include "platform/foundation/common_service_factory.h"

#include "base/text.h"
#include "platform/foundation/log.h"

namespace Kindrel {

void ThrowNotRegistered(const std::type_info& service) {
    throw InvalidOperation("Trying to get non-registered service " + TypeName(service));
}

void ThrowNeedsItself(const std::type_info& service) {
    throw InvalidOperation("To make the service " + TypeName(service) + " it is looked up itself");
}

void WarnAbsent(const std::type_info& service) { Log::Warn(TypeName(service) + " is asked for, but nobody built it yet"); }

}
