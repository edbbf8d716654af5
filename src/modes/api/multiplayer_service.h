// Games of three or four.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "modes/api/multiplayer_analytics.h"

namespace Lexaro {

struct LexaroPlayerModel;

struct MultiplayerFeatureStateChangeEvent : SingletonEvent<MultiplayerFeatureStateChangeEvent> {};

class IMultiplayerService : public virtual IBaseService {
public:
    virtual bool IsMultiplayerEnabled() const = 0;
    virtual bool IsMultiplayerVisible() const = 0;  // new ones are offered
    virtual bool IsFriendsPageBigButtonVisible() const = 0;

    using Players = std::vector<Ref<LexaroPlayerModel>>;
    virtual void OpenMultiplayerLobbyPopup(const ScreenNameAndCategory& from, Players preselected = {}) = 0;
    // whom it would seat; fewer when there are no more
    virtual void PreselectPlayers(int amount, Answer<Players>) = 0;
};

}
