#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {
class DeepLinkRoute;
}

namespace Harbix {

class INavigationService : public virtual IBaseService {
public:
    virtual bool IsBusy() const { return false; }  // on its way to another screen
    // At the end of a start: the lobby, or wherever the player is to begin, takes the loading screen's place.
    virtual void NavigateHome(Answer<bool> arrived) { arrived(true); }
    // To the place that the link names. False when there is none, or no way there now.
    virtual bool NavigateDeepLink(Lexaro::DeepLinkRoute& link) { return (void)link, false; }
};

}
