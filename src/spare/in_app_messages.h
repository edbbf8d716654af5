// Messages that the server has for all players, as one text.
#pragma once
#include "base/text.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

class InAppMessagesService : public Tracked {
public:
    // Called when there are others than the last time.
    void GetAllInAppMessages(Function<void(const Text& messages)> callback);

private:
    Text _version;
};

}
