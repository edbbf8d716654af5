// Takes the player to a view when a button is tapped. Screen files use it like this:
//
//   "NavigationBinder": {"_view": "POPUP_START_GAME_MODE_SELECTION"},
//   "TouchManagerClickBinder": {"_onClickObserver": {"vm": ".:NavigationBinder", "field": "_navigate"}}
#pragma once
#include "app/games/api/start_match.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/navigation_views.h"

namespace Lexaro {

class NavigationBinder : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _navigate); }
    void OnCreated() override { _navigate.Set({this, &NavigationBinder::OnNavigate}); }

private:
    void OnNavigate();

    Observable<Action<>> _navigate;
    NavigationViews _view = NavigationViews::NONE;
    Text _id = "";
    ObserverOf<ObservableValue> _player;              // if set, this player's id replaces _id
    ObserverOf<Ref<StartMatchData>> _startMatchData;  // for the versus screen
    ActionObserver _onNavigate, _onNavigationCompleted;
};

}
