#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

class INavigationService : public virtual IBaseService {
public:
    virtual bool IsBusy() const { return false; }  // on its way to another screen
};

}
