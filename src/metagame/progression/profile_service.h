#pragma once
#include "framework/mvvm/service_cache.h"
#include "metagame/api/profile_service.h"
#include "platform/services/user_service.h"
#include "social/api/records/profile.h"

namespace Lexaro {

class LexaroProfileService : public BaseService, public ILexaroProfileService {
public:
    void LoadSelf(Answer<HarbixResponse<>> callback) override;
    GameLocale PrimaryLanguage() const override { return _self ? _self->PrimaryLanguage : GameLocale::Unknown; }
    void SetDirty(int userId) override;

private:
    Ref<ProfileDTO> _self;  // none until it was loaded
    int _userId = 0;        // whose it is
    std::optional<ServiceCache<ProfileResponse>> _cache;
    Service<UserService> _user;
};

}
