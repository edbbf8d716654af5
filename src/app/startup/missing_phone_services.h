// Stand-ins for the services of other companies with which players can sign in on phones. On a desktop, they
// aren't available.
#pragma once
#include "app/startup/api/identity_providers.h"
#include "social/api/contacts.h"

namespace Lexaro {

// Registered for IMobilePlatformService, so that code which asks for the service still gets an
// object. Its queries answer at once with NONE, false or null.
class NoMobilePlatform final : public IMobilePlatformService {
public:
    PlatformType Platform() const override { return PlatformType::NONE; }
    // The answer is dropped without a call, here and in RefreshToken, so nothing may wait for it.
    void Login(Answer<bool>, bool /*forceUI*/) override {}
    void Logout() override {}
    bool IsConnected() const override { return false; }
    bool PlatformDisabledForUser() const override { return false; }
    Text PlayerName() const override { return nullptr; }
    Text Token() const override { return nullptr; }
    void RefreshToken(Answer<Text>) override {}
    Ref<GameCenterAuthRequest> GCAuthRequest() const override { return nullptr; }
};

// Reports itself as neither available nor connected. InviteSingle and Login drop their answers
// uncalled, and Info returns an empty record.
class NoSocialNetwork : public BaseService, public IFacebookService {
public:
    bool IsAvailable() const override { return false; }
    bool IsConnected() const override { return false; }
    FacebookInfo Info() const override { return {}; }
    void LoadFriends() override {}
    void Invite() override {}
    void InviteSingle(const Text& /*inviteToken*/, Answer<bool>) override {}
    Text AccessToken() const override { return nullptr; }
    void Login(Answer<bool>) override {}
    void Logout() override {}
};

}
