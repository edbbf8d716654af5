// Fetches the messages that the server has for all players. They come as one text.
#pragma once
#include "base/text.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

class InAppMessagesService : public Tracked {
public:
    // `callback` is called only if the messages have changed since the last time.
    void GetAllInAppMessages(Function<void(const Text& messages)> callback);

private:
    Text _version;
};

}
