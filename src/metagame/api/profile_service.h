#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct ProfileDTO;

// The player's own profile.
class ILexaroProfileService : public virtual IBaseService {
public:
    virtual void LoadSelf(Answer<HarbixResponse<>> callback) { callback(HarbixDataState::SUCCESS); }
    virtual GameLocale PrimaryLanguage() const { return GameLocale::Unknown; }
    virtual void SetDirty(int userId) { (void)userId; }  // something happened that the server counts
    virtual Ref<ProfileDTO> SelfDto() const { return nullptr; }  // as the server sent it; null before that
};

}
