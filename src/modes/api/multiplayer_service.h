// The interface to matches with three or four players.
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
    virtual bool IsMultiplayerVisible() const = 0;  // new matches are offered
    virtual bool IsFriendsPageBigButtonVisible() const = 0;

    using Players = std::vector<Ref<LexaroPlayerModel>>;
    virtual void OpenMultiplayerLobbyPopup(
        const ScreenNameAndCategory& from, Players preselectedPlayers = {}) = 0;
    // Answers with opponents that the lobby would suggest. There may be fewer than `amount`.
    virtual void PreselectPlayers(int amount, Answer<Players>) = 0;
};

}
