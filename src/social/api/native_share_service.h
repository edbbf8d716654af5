// Hands texts and pictures to other people. On a phone the system has a sheet for it; here it is a panel of ours.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Engine {
class Texture;
}

namespace Lexaro {

struct ShareContent {
    Text Subject = "", Message = "";
    Ref<Texture> Picture{};  // or null
};

class INativeShareService : public virtual IBaseService {
public:
    virtual bool InviteSupported() const = 0;
    virtual void GenericInvite() = 0;
    virtual void Share(ShareContent, Answer<bool> shared = nullptr) = 0;
    // failed: no program writes it
    virtual void SendEmail(
        const Text& subject, const Text& message, const Text& address, Function<void()> failed) = 0;
};

}
