#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

// The help centre.
class ICustomerSupportApi {
public:
    virtual ~ICustomerSupportApi() = default;
    virtual void ShowHelp() {}
    virtual void ShowFAQSection(const Text& /*id*/) {}
    virtual void ShowFAQ(const Text& /*id*/) {}
};

class IPushNotificationService : public virtual IBaseService {
public:
    virtual bool CanAskForPush() const { return false; }  // the device has such notices, and they are off
    virtual void PromptForPushOrOptions() {}  // asks for the permission, or leads to where it is given
};

}
