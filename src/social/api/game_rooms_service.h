// Rooms in which players of one language meet.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct GameRoomModel : ModelBase {
    Text Id, Name;
    GameLocale Locale{};
};

class IGameRoomsService : public virtual IBaseService {
public:
    virtual void OpenTournament(const Text& /*id*/) {}
    virtual bool IsConfigEnabled() const { return false; }
    virtual bool IsInFooter() const { return false; }  // its lobby is a tab, not a popup
    virtual Ref<GameRoomModel> GetOrCreateGameRoom(const Text& /*id*/) { return nullptr; }
    virtual void AcceptInvitation(const Text& /*id*/, Answer<bool> /*joined*/) {}
    virtual void DeclineInvitation(const Text& /*id*/) {}
};

}
