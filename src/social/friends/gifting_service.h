// Gifts to friends, as far as the server knows them.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct GiftingStatusResponse;

class GiftingService : public BaseService {
public:
    void SendGifts(const std::vector<int>& recipients, Answer<bool> callback = nullptr);  // to nobody: nothing happens
    void GetStatus(Function<void(const Ref<GiftingStatusResponse>&)> callback);           // null after a failure
};

}
