#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IRewardedInvitesService : public virtual IBaseService {
public:
    virtual bool TryShowFtue() { return false; }
};

}
