// Opens the offers with which players can earn something.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

class IOfferWallService : public virtual IBaseService {
public:
    virtual void PreloadOfferWall() = 0;
    virtual void ShowOfferWall(Answer<bool> shown) = 0;
};

}
