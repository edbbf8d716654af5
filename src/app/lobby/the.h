#pragma once
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// The lobby has a word with nearly every service, and with most only one.
template <class T>
Base::Ref<T> The() { return Kindrel::CommonServiceFactory::GetService<T>(); }

}
