#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IGauntletService : public virtual IBaseService {
public:
    // How often a game can be extended, by the number of its boards less one.
    virtual std::vector<int> AvailablePurchases() const { return {}; }
};

}
