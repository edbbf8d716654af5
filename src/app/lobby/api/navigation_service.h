#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {
class DeepLinkRoute;
}

namespace Harbix {

class INavigationService : public virtual IBaseService {
public:
    virtual bool IsBusy() const { return false; }  // on its way to another screen
    // To the place that the link names. False when there is none, or no way there now.
    virtual bool NavigateDeepLink(Lexaro::DeepLinkRoute& link) { return (void)link, false; }
};

}
