// Takes the player to the lobby, the board and popups, and to places outside the program.
//
//   _navigation->Navigate(NavigationViews::LOBBY_HOME);
//   _navigation->NavigateToGame(game, false, [](bool entered) { … });
//
// Only one request is carried out at a time. While it is, other requests are answered with false.
// NavigationIdle() waits for its end.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/base_service.h"
#include "framework/shell/api/navigation_model.h"

namespace Lexaro {
class DeepLinkRoute;
struct GameDetailDto;
}

namespace Harbix {

class INavigationService : public virtual IBaseService {
public:
    using Callback = Answer<bool>;  // true if the request was carried out

    virtual void Init(Callback ready) = 0;  // answers when the lobby is loaded; the board follows

    // ---- Where the player is. Popups don't count. ----

    virtual Ref<NavigationModel> Current() const = 0;
    virtual Ref<NavigationModel> Previous() const = 0;
    virtual NavigationRoute CurrentScene() const = 0;
    virtual NavigationRoute PreviousScene() const = 0;
    virtual bool IsBusy() const = 0;  // while a request is being carried out

    // ---- Requests ----

    void Navigate(Ref<NavigationModel> model, Callback callback = nullptr) {
        Request(std::move(model), std::move(callback));
    }
    void Navigate(NavigationViews view, Text id = "", Callback callback = nullptr) {
        Request(Make<NavigationModel>(view, std::move(id)), std::move(callback));
    }
    virtual void NavigateToGame(
        const Ref<Lexaro::GameDetailDto>&, bool isRejoined = false, Callback = nullptr) = 0;

    // Goes to the view that was saved last. By default, this is the home lobby.
    virtual void BackNavigate(Text id = "", Callback = nullptr) = 0;
    virtual void SaveBackNavigationView(NavigationViews) = 0;
    void ClearBackNavigationView() { SaveBackNavigationView(NavigationViews::LOBBY_HOME); }

    void OpenFaqArticle(const Text& id) { Navigate(NavigationViews::FAQ_ARTICLE, id); }

    // ---- Links ----

    // Returns false if the link leads nowhere, or to the place where the player already is. Without
    // `execute`, it only checks the link.
    virtual bool NavigateDeepLink(Lexaro::DeepLinkRoute&, bool execute = true) = 0;
    virtual bool CanNavigateToDeepLink(Lexaro::DeepLinkRoute&) = 0;
    virtual bool DeepLinkHasScene(Lexaro::DeepLinkRoute&) = 0;

    // ---- Scenes ----

    // Loads the scene of a minigame. For any other view, answers true at once.
    virtual void Preload(NavigationViews, Callback) = 0;
    virtual void SubscribeToLexaroSceneLoaded(Callback) = 0;  // answers when the board's scene is loaded

protected:
    virtual void Request(Ref<NavigationModel>, Callback) = 0;
};

// Waits until the service can take a request. This also ends at once if it isn't busy.
Routine NavigationIdle();

}
