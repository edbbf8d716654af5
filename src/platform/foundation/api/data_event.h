// What happened, for those who keep statistics and analytics.
#pragma once
#include "base/object.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

class IDataEvent : public Object {};

struct UserDataEvent : IDataEvent {
    int UserId = 0;
};

}
