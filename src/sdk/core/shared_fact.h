// Facts that the SDK's packages share and keep between runs.
//
//   SdkService<UserIdProvider>()->Set(Concat(userId));
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class SharedFact {
public:
    explicit SharedFact(const char* preference) : _preference(preference) {}

    Text Get() const;      // absent until somebody has set it
    void Set(Text value);  // an absent one takes it away; tells everybody, also when it was the same before
    Signal<Text> Changed;  // once it is kept

private:
    const char* _preference;
};

// The player whom the game has signed in.
struct UserIdProvider : SharedFact {
    UserIdProvider() : SharedFact("CorvaneProfile.UserId") {}
};

// The name by which messages from outside would find this installation.
struct PushTokenProvider : SharedFact {
    PushTokenProvider() : SharedFact("Corvane.Analytics.PushToken") {}
};

// The name by which the collector knows this installation.
struct DeviceTokenProvider : SharedFact {
    DeviceTokenProvider() : SharedFact("Corvane.Analytics.DeviceToken") {}
};

}
