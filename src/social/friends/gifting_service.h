// Gifts to friends, as far as the server knows them.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct GiftingStatusResponse;

class GiftingService : public BaseService {
public:
    // to nobody: nothing happens
    void SendGifts(const std::vector<int>& recipients, Answer<bool> callback = nullptr);
    // null after a failure
    void GetStatus(Function<void(const Ref<GiftingStatusResponse>&)> callback);
};

}
