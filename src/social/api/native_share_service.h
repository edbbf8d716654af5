// Sends texts and pictures to other people. A phone has a system dialog for this. On the desktop, the game
// opens a popup of its own.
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
    virtual void Share(ShareContent, Answer<bool> onShared = nullptr) = 0;
    // Opens the message in a mail program. Calls `onFailed` if there is none.
    virtual void SendEmail(
        const Text& subject, const Text& message, const Text& address, Function<void()> onFailed) = 0;
};

}
