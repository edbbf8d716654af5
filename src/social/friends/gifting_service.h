// Sends gifts to friends, and asks the server how many the player has received.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct GiftingStatusResponse;

class GiftingService : public BaseService {
public:
    // Without recipients, no gifts are sent, and the answer is false.
    void SendGifts(const std::vector<int>& recipients, Answer<bool> callback = nullptr);
    // The callback gets null after a failure.
    void GetStatus(Function<void(const Ref<GiftingStatusResponse>&)> callback);
};

}
