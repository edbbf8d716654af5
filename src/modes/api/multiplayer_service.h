// Games of three or four.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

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
    virtual void OpenMultiplayerLobbyPopup(const ScreenNameAndCategory& /*from*/) {}
};

}
