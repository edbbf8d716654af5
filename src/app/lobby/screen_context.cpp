/*
 * Tracks the current and the previous screen from two sources, navigation events and changes to
 * the list of open popups, and copies both into analytics events. Either source ends in SetScreen,
 * which moves the current screen to the previous one. _lastView filters out repeated navigation to
 * the same view, and a popup resets it.
 */
#include "app/lobby/screen_context.h"

#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"

namespace Lexaro {

using Screen = ScreenContextService::Screen;

static Screen ScreenOf(NavigationViews view) {
    using enum NavigationViews;
    static constexpr std::pair<NavigationViews, const char*> categories[] = {{LOBBY_STORE, "store"},
        {LOBBY_HOME, "home"}, {LOBBY_TILES, "collection"}, {LOBBY_SOCIAL, "social"}, {LOBBY_ARENA, "arena"},
        {LOBBY_CHALLENGES, "challenges"}, {LOBBY_LEAGUES, "leagues"}, {LOBBY_EVENTS, "events"},
        {LOBBY_GAME_ROOMS, "game_rooms"}, {POPUP_SHOWDOWN_EVENT_LOBBY, "showdown"},
        {POPUP_ADVENTURES_LOBBY, "adventures"}, {POPUP_MULTIPLAYER, "multiplayer"}, {AUTH, "auth"}};
    // The tiles view is reported under another name than its enum value, in both the id and the
    // name.
    const Text name = view == LOBBY_TILES ? "LOBBY_COLLECTIONS" : EnumName(view);
    for (auto& [lobby, category] : categories) {
        if (lobby == view) {
            return Make<PopupContentAnalyticsModel>(name, name, UIScreenType::Screen, category, "lobby", "");
        }
    }
    // For a match the view's name also serves as the category. The subcategory "game" is what Init
    // checks to recognise a match.
    const bool isMatch = view == GAME_LEXARO || view == GAME_ARENA_DUELS || view == GAME_ARENA_ADVENTURES ||
        view == GAME_GAUNTLET;
    if (isMatch) {
        return Make<PopupContentAnalyticsModel>(name, name, UIScreenType::Screen, name, "game", "");
    }
    return Make<PopupContentAnalyticsModel>();  // a popup describes itself
}

void ScreenContextService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& change) {
        // Each game counts as a new screen, even if the view is the same.
        const bool isGame = ScreenOf(change.View)->ScreenSubcategory == "game";
        const auto lastView = std::exchange(_lastView, change.View);
        // Going from one GAME_LEXARO match to another leaves the view equal, but isGame still
        // makes it a new screen. Then the current and the previous screen have the same
        // description.
        if (lastView != change.View || isGame) SetScreen(ScreenOf(change.View));
    });
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>(
        [this](auto& change) { OnPopupsChanged(change.Popups); });
}

void ScreenContextService::SetScreen(Screen screen) {
    // The old popup's description must no longer be heard, or a later change to it would overwrite
    // _previous.
    _popupChanges.End();
    _previous = std::exchange(_current, std::move(screen));
}

void ScreenContextService::OnPopupsChanged(const std::vector<Popup*>& popups) {
    if (popups.empty()) {
        // While another popup is loading, the closed popup's screen stays current, so the view
        // beneath doesn't count as a screen between the two.
        if (!Service<IPopupsService>()->IsLoadingAnyPopup()) {
            SetScreen(ScreenOf(Service<INavigationService>()->Current()->View));
        }
        return;
    }
    auto* content = popups.back()->Content.Get();
    const auto description =
        content && content->popupConfig ? content->popupConfig->PopupContentAnalyticsModel : nullptr;
    // The list also changes when the topmost popup stays the same. Setting its screen again would
    // make it its own predecessor.
    if (!description || description == _current) return;
    SetScreen(description);
    // With NONE here, the next navigation event sets a screen even if it leads to the view that
    // was open before the popup.
    _lastView = NavigationViews::NONE;
    // The description is changed in place, so the first tab's values have to be copied now.
    auto firstDescription = Make<PopupContentAnalyticsModel>();
    firstDescription->Update(*description);
    // The description changes when the player goes to another tab of the popup. The first tab then counts as
    // the previous screen.
    _popupChanges = description->OnChange([this, firstDescription] { _previous = firstDescription; });
    // This comes after SetScreen, so that events filled in from here on name the popup as the
    // current screen.
    if (content->analyticsModule.ShouldTriggerAnalytics()) content->OnAnalyticsReadyToTrack();
}

void ScreenContextService::FillInScreens(UIAnalyticsModel& event) const {
    event.ScreenId = _current->ScreenId;
    event.ScreenName = _current->ScreenName;
    event.ScreenType = _current->ScreenType;
    event.ScreenCategory = _current->ScreenCategory;
    event.ScreenSubcategory = _current->ScreenSubcategory;
    // An empty id means that no described screen came before. The navigation's previous place is
    // used then, and if there is none, the previous fields are filled from the empty description.
    const auto previousPlace =
        _previous->ScreenId.Empty() ? Service<INavigationService>()->Previous() : nullptr;
    const Screen previous = previousPlace ? ScreenOf(previousPlace->View) : _previous;
    event.PreviousScreenId = previous->ScreenId;
    event.PreviousScreenName = previous->ScreenName;
    event.PreviousScreenCategory = previous->ScreenCategory;
}

}
