// Games of three or four.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct LexaroPlayerModel;

struct MultiplayerFeatureStateChangeEvent : SingletonEvent<MultiplayerFeatureStateChangeEvent> {};

struct ScreenNameAndCategory {
    Text Name = "", Category = "";
};

class IMultiplayerService : public virtual IBaseService {
public:
    virtual bool IsMultiplayerEnabled() const { return false; }
    virtual bool IsMultiplayerVisible() const { return false; }  // new ones are offered

    // What its analytics call a place, given as a NavigationModel's text.
    virtual ScreenNameAndCategory GetScreenNameAndCategory(const Text& /*navigationPath*/) const { return {}; }

    using Players = std::vector<Ref<LexaroPlayerModel>>;
    virtual void OpenMultiplayerLobbyPopup(const ScreenNameAndCategory& /*from*/, Players /*preselected*/ = {}) {}
    virtual void PreselectPlayers(int /*amount*/, Answer<Players>) {}  // whom it would seat; fewer when there are no more
};

}
