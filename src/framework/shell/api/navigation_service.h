// Moves the player between the lobby, the board, popups and what lies outside the program.
//
//   _navigation->Navigate(NavigationViews::LOBBY_HOME);
//   _navigation->NavigateToGame(game, false, [](bool entered) { … });
//
// One request at a time: another one meanwhile is answered with false.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/shell/api/navigation_model.h"

namespace Lexaro {
class DeepLinkRoute;
struct GameDetailDto;
}

namespace Harbix {

class INavigationService : public virtual IBaseService {
public:
    using Callback = Answer<bool>;  // whether it was carried out

    virtual void Init(Callback ready) = 0;  // loads the lobby, and then begins with the board

    // ---- Where the player is. Popups don't count. ----

    virtual Ref<NavigationModel> Current() const = 0;
    virtual Ref<NavigationModel> Previous() const = 0;
    virtual NavigationRoute CurrentScene() const = 0;
    virtual NavigationRoute PreviousScene() const = 0;
    virtual bool IsBusy() const = 0;  // on the way to another place

    // ---- Going ----

    void Navigate(Ref<NavigationModel> model, Callback callback = nullptr) {
        Request(std::move(model), std::move(callback));
    }
    void Navigate(NavigationViews view, Text id = "", Callback callback = nullptr) {
        Request(Make<NavigationModel>(view, std::move(id)), std::move(callback));
    }
    virtual void NavigateToGame(
        const Ref<Lexaro::GameDetailDto>&, bool isRejoined = false, Callback = nullptr) = 0;

    // To the home lobby, unless another way back has been saved.
    virtual void BackNavigate(Text id = "", Callback = nullptr) = 0;
    virtual void SaveBackNavigationView(NavigationViews) = 0;
    void ClearBackNavigationView() { SaveBackNavigationView(NavigationViews::LOBBY_HOME); }

    void OpenFaqArticle(const Text& id) { Navigate(NavigationViews::FAQ_ARTICLE, id); }

    // ---- Links ----

    // false: it leads nowhere
    virtual bool NavigateDeepLink(Lexaro::DeepLinkRoute&, bool execute = true) = 0;
    virtual bool CanNavigateToDeepLink(Lexaro::DeepLinkRoute&) = 0;
    virtual bool DeepLinkHasScene(Lexaro::DeepLinkRoute&) = 0;

    // ---- Scenes ----

    // that of a minigame; true at once for any other view
    virtual void Preload(NavigationViews, Callback) = 0;
    virtual void SubscribeToLexaroSceneLoaded(Callback) = 0;

protected:
    virtual void Request(Ref<NavigationModel>, Callback) = 0;
};

}
