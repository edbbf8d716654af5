/*
 * Connects the showdown to the app: its service, its card among the games, its lobby popup and the
 * link that leads there. ShowdownFeature at the end ties this together by naming one function that
 * registers the data and views and another that registers the services. The callbacks ask
 * TheShowdown() when they run, so they act on the event's state at that moment and not on the
 * state at registration.
 */
#include "modes/showdown/register.h"

#include "app/games/cards/game_card_kinds.h"
#include "app/lobby/api/global_popup_manager.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/progression/feature_popups.h"
#include "modes/api/records/settings.h"
#include "modes/showdown/showdown_service.h"

namespace Lexaro {

namespace {

// Keeps the game card current, but only while it is enabled.
class ShowdownGameCardVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _logo, _eventEnd, _reward); }
    void OnEnabled() override {
        _changes = SubscribeTo<LobbyEventChangedEvent>([this] { UpdateValues(); });
        // Events that came while the card was disabled were missed, so the values are read anew
        // each time.
        UpdateValues();
    }
    // Replacing the connection with an empty one ends the subscription.
    void OnDisabled() override { _changes = {}; }
    void UpdateValues() {
        const auto card = TheShowdown()->GetHomeCardModel();
        // Without a valid logo or a timer the previous value stays. The reward is different: it is
        // cleared if there is none.
        if (card->Logo->LogoSprite.IsValid()) _logo.Set(Make<AssetConfig>(card->Logo->LogoSprite));
        if (card->Timer) _eventEnd.Set(card->Timer->GetTime());
        _reward.Set(card->Rewards.empty() ? nullptr : card->Rewards.front()->GetIcon());
    }

    Observable<DateTime> _eventEnd;
    Observable<Ref<AssetConfig>> _logo;
    Observable<Ref<AssetConfig>> _reward;  // the first prize of the last round
    Connection _changes;
};

}

static void RegisterShowdownServices() {
    auto service = Make<ShowdownService>();
    // The same object is registered as the service and handed to the feature coordinator, so both
    // work with one state.
    CommonServiceFactory::Register<IShowdownService>(service);
    Service<IFeatureCoordinator>()->SetFeatureService(FeatureName::SHOWDOWN, service,
        {.IsOn = Settings::ShowdownFeatureEnabled, .Name = "showdown", .Lock = FeatureLocks::SHOWDOWN});
    Service<GlobalPopupManager>()->AddPopup(
        NavigationViews::POPUP_SHOWDOWN_EVENT_LOBBY, [](auto&) -> Ref<PopupConfig> {
            // While the feature is enabled, a player who hasn't unlocked it gets the popup about
            // the lock. If it is disabled, the lock is passed over and the service handles the
            // request.
            if (auto locked = LockedFeaturePopupContent::ConfigIfLocked(FeatureLocks::SHOWDOWN);
                locked && TheShowdown()->FeatureEnabled()) {
                return locked;
            }
            return TheShowdown()->CreateEventLobbyPopupConfig(ShowdownEntrance::DynamicPopup);
        });
    Service<GameCardKinds> kinds;
    // The card doesn't depend on a connection. It listens to the same event as ShowdownGameCardVM.
    kinds->AddSingleCardKind({.kind = GameCardTemplates::SHOWDOWN,
        .section = HomeLobbyCards::SHOWDOWN,
        .needsNetwork = false,
        .isAvailable = [] { return TheShowdown()->IsEventActive(); },
        .subscribe = SubscribeTo<LobbyEventChangedEvent>});
    kinds->AddHandler(GameCardTemplates::SHOWDOWN, [](auto&) {
        const bool isInLobby = Service<INavigationService>()->CurrentScene() == NavigationRoute::LOBBY;
        // In the lobby the popup can open at once. From another scene the app navigates first, and
        // opens the popup only if it has arrived there. The two cases report different entrances.
        if (isInLobby) return TheShowdown()->OpenEventLobby(ShowdownEntrance::GameCard);
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME, "", [](bool isThere) {
            if (isThere) TheShowdown()->OpenEventLobby(ShowdownEntrance::EndOfTurnTray);
        });
    });
}

static void RegisterShowdown() {
    Assets::RegisterData<ShowdownDLCData>("ShowdownDLCData");
    Assets::RegisterData<ShowdownEmotes>("ShowdownEmotes");
    REGISTER_PARTS(ShowdownGameCardVM);
    RegisterShowdownPopups();
    RegisterShowdownStageViews();
    RegisterShowdownPlayViews();
}

// The link uses the popup id registered in RegisterShowdownServices, so it passes through the same
// lock check.
const Feature ShowdownFeature{
    .parts = RegisterShowdown,
    .services = RegisterShowdownServices,
    .start = {{StartStage::LATE, Initialize<FeatureName::SHOWDOWN>}},
    .links = {{TopLevelRoute::SHOWDOWN_LOBBY, NavigationViews::POPUP_SHOWDOWN_EVENT_LOBBY}},
};

}
