// The interface between the game and the SDK's core.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class CoreApi : public IServiceBehaviour {
public:
    Text UserId() const;
    void SetProfileUserId(const Text& userId);  // absent if no player is signed in

    void RequestAppReview();  // opens the web page on which players can rate the game

    // Opens a link that comes from outside the game: from the command line, another program, or a second
    // start of this one. The link waits until SetReadyForDeepLinks() has been called. Main thread only.
    void OpenLink(const Text& link);
    void SetReadyForDeepLinks();
    Signal<Text> OnDeepLinkRequested;

    Signal<> OnVodivivORUInitComplete;  // raised in the first frame
    Signal<> OnSetupDeferred;           // raised in the second frame
    Signal<bool> OnApplicationFocusChanged;

    int Priority() const override { return 1; }
    void Start() override { OnVodivivORUInitComplete.Raise(); }
    void Update() override;
    void OnApplicationFocus(bool hasFocus) override { OnApplicationFocusChanged.Raise(hasFocus); }

private:
    std::vector<Text> _pendingLinks;
    bool _isReadyForLinks = false;
    int _updateCount = 0;  // counted up to 2
};

}
