// What the game asks of the SDK's core.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class ICoreApi {
public:
    virtual ~ICoreApi() = default;

    virtual Text UserId() const { return nullptr; }
    virtual void SetProfileUserId(Text userId) { (void)userId; }  // absent once nobody is signed in

    virtual Text GooglePlayAdId() const { return ""; }  // empty until the SDK knows it
    virtual bool GooglePlayAdTrackingEnabled() const { return false; }

    virtual void RequestAppReview(bool useFakeAppReview) { (void)useFakeAppReview; }

    // Links that opened the program from outside wait until somebody is ready for them.
    virtual void SetReadyForDeepLinks() {}
    Signal<Text> OnDeepLinkRequested;

    Signal<> OnVodivivORUInitComplete;  // on the first frame
    Signal<> OnSetupDeferred;           // one frame later
    Signal<bool> OnApplicationFocusChanged;
    Signal<int> OnMemoryWarning;
};

}
