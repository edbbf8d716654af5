// What the game and the SDK's core tell each other.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "sdk/core/service_behaviour.h"

namespace Corvane {

class CoreApi : public IServiceBehaviour {
public:
    Text UserId() const;
    void SetProfileUserId(const Text& userId);  // absent once nobody is signed in

    void RequestAppReview();  // the page on which players say what they think

    // A link from outside: of the command line, another program, or a second start of this one. It waits until somebody is
    // ready for links. Main thread.
    void OpenLink(const Text& link);
    void SetReadyForDeepLinks();
    Signal<Text> OnDeepLinkRequested;

    Signal<> OnVodivivORUInitComplete;  // on the first frame
    Signal<> OnSetupDeferred;  // one frame later
    Signal<bool> OnApplicationFocusChanged;

    int Priority() const override { return 1; }
    void Start() override { OnVodivivORUInitComplete.Raise(); }
    void Update() override;
    void OnApplicationFocus(bool hasFocus) override { OnApplicationFocusChanged.Raise(hasFocus); }

private:
    std::vector<Text> _pendingLinks;
    bool _readyForLinks = false;
    int _updates = 0;
};

}
