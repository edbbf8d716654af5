/*
 * Fetches a service by its type from the common service factory.
 */
#pragma once
#include "platform/foundation/common_service_factory.h"

template <class T>
Base::Ref<T> The() { return Kindrel::CommonServiceFactory::GetService<T>(); }
