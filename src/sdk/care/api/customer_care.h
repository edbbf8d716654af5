#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

// The help centre.
class ICustomerSupportApi {
public:
    virtual ~ICustomerSupportApi() = default;
    virtual bool IsAvailable() const { return false; }
    virtual void ShowHelp() {}
    virtual void ShowFAQSection(const Text& /*id*/) {}
    virtual void ShowFAQ(const Text& /*id*/) {}
    virtual int GetPendingNotificationsCount() const { return 0; }  // answers that the player has not seen
};

struct HelpNotificationCountUpdatedEvent {
    int Count = 0;
};

struct PushReceivedEvent {
    Text ContentId;  // what the notification is about, such as a game
};

class IPushNotificationService : public virtual IBaseService {
public:
    virtual bool CanAskForPush() const { return false; }  // the device has such notices, and they are off
    virtual bool IsAvailable() const { return false; }  // this device has notifications
    virtual bool IsPushEnabled() const { return false; }
    virtual void SetPushEnabled(bool /*enabled*/) {}
    void PromptForPushOrOptions() { SetPushEnabled(true); }  // the player has just said that he wants them
};

}
