#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

// The help centre.
class ICustomerSupportApi {
public:
    virtual ~ICustomerSupportApi() = default;
    virtual bool IsAvailable() const = 0;
    virtual void ShowHelp() = 0;
    virtual void ShowFAQSection(const Text& id) = 0;
    virtual void ShowFAQ(const Text& id) = 0;
    virtual void StartSupportConversation() = 0;
    virtual int GetPendingNotificationsCount() const = 0;  // answers that the player has not seen
};

struct HelpNotificationCountUpdatedEvent {
    int Count = 0;
};

struct PushReceivedEvent {
    Text ContentId;  // what the notification is about, such as a game
};

class IPushNotificationService : public virtual IBaseService {
public:
    virtual bool CanAskForPush() const = 0;  // the device has such notices, and they are off
    virtual bool IsAvailable() const = 0;  // this device has notifications
    virtual bool IsPushEnabled() const = 0;
    virtual void SetPushEnabled(bool enabled) = 0;
    void PromptForPushOrOptions() { SetPushEnabled(true); }  // the player has just said that he wants them
};

}
