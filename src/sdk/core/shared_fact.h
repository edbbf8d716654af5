// Values that the SDK's packages share. They are saved in the preferences.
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

    Text Get() const;      // absent if there is no value
    void Set(Text value);  // an empty text deletes the value
    Signal<Text> Changed;  // raised by each Set(), even if the value is the same as before

private:
    const char* _preference;
};

// The id of the player who has signed in.
struct UserIdProvider : SharedFact {
    UserIdProvider() : SharedFact("CorvaneProfile.UserId") {}
};

// Identifies this installation for push notifications from a server.
struct PushTokenProvider : SharedFact {
    PushTokenProvider() : SharedFact("Corvane.Analytics.PushToken") {}
};

// Identifies this installation for the collector, which has assigned the token.
struct DeviceTokenProvider : SharedFact {
    DeviceTokenProvider() : SharedFact("Corvane.Analytics.DeviceToken") {}
};

}
