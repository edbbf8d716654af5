// What other features need of the help centre and of notifications.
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
    virtual int GetPendingNotificationsCount() const = 0;  // answers that the player hasn't seen yet
};

// Raised when the number of unseen answers has changed.
struct HelpNotificationCountUpdatedEvent {
    int Count = 0;
};

// Raised when the player has clicked on a notification.
struct PushReceivedEvent {
    Text ContentId;  // what the notification is about, such as a game
};

class IPushNotificationService : public virtual IBaseService {
public:
    virtual bool CanAskForPush() const = 0;  // whether notifications are off, but could be switched on
    virtual bool IsAvailable() const = 0;    // whether this device has notifications
    virtual bool IsPushEnabled() const = 0;
    virtual void SetPushEnabled(bool enabled) = 0;
    // Called when the player has agreed to get notifications.
    void PromptForPushOrOptions() { SetPushEnabled(true); }
};

}
