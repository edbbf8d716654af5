/*
 * Plugs the arenas into the app and holds what their popups have in common. ArenasFeature hands
 * over one function that registers views, one that registers services, and the table of deep
 * links. A link becomes a navigation model, and for POPUP_ARENA the factory added in
 * RegisterArenaServices turns the model's id into a popup config. ArenaPopupContent ties
 * HoldCounters to OnDestroyed through _counterHold.
 */
#include "modes/arenas/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/reward_service.h"
#include "modes/api/mode_popups.h"
#include "modes/arenas/arena_service.h"
#include "modes/arenas/popups.h"
#include "modes/arenas/star_meter.h"

namespace Lexaro {

Ref<PopupConfig> ArenaEntryErrorPopup() {
    auto config = ArenaErrorPopup();
    config->localizedTitle = "ARENA_ERROR_ENTRY_TITLE"_text;
    config->localizedMessage = "ARENA_ERROR_ENTRY_TEXT"_text;
    return config;
}

void ArenaPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _name, _logo, _mode, _background, _isThemed);
    PopupContent::Fields(binder);
}

void ArenaPopupContent::ShowRoom(const LexaroArenaModel& room) {
    _name.Set({room.Name, room.Name});
    _logo.Set(Make<AssetConfig>(room.AssetStaticLogo));
    _mode.Set(int(room.GameType));
    // Without a StyleId, _background keeps its value and _isThemed becomes false. With one, the
    // background is set before _isThemed turns true.
    if (!room.StyleId.Empty()) _background.Set(Make<AssetConfig>(room.AssetBackground));
    _isThemed.Set(!room.StyleId.Empty());
}

void ArenaPopupContent::HoldCounters() {
    _counterHold = Service<IRewardService>()->HoldCounters();
}

void ArenaPopupContent::OnDestroyed() {
    // The hold must go before UpdateHeader, because the counters don't follow ordinary changes
    // while it lasts. If HoldCounters was never called, this just clears an empty connection.
    _counterHold = {};
    Service<IRewardService>()->UpdateHeader();
    PopupContent::OnDestroyed();
}

static void RegisterArenaServices() {
    CommonServiceFactory::Register<ILexaroArenaService, LexaroArenaService>();
    AddArenaGameCards();
    Service<GlobalPopupManager>()->AddPopup(
        NavigationViews::POPUP_ARENA, [](const NavigationModel& nav) -> Ref<PopupConfig> {
            // Looks the room up when the navigation is handled, not at registration, so a room
            // that is no longer active yields null instead of a config.
            auto room = TheArenas()->FindActiveRoom(nav.Id);
            return room ? Make<ArenaRoomConfig>(room) : nullptr;
        });
}

static void RegisterArenas() {
    RegisterArenaStarMeter();
    RegisterArenaBoard();
    RegisterArenaLobby();
    RegisterArenaGameCards();
    RegisterArenaResults();
}

// A link to a room leads to the arenas' page, which then opens the room. If the player is on that page
// already, the link opens the room's popup itself.
static Ref<NavigationModel> FollowArenaLink(const DeepLinkRoute&, const Text& id) {
    using enum NavigationViews;
    const bool isOnPage = Service<INavigationService>()->Current()->View == LOBBY_ARENA;
    // On the arenas' page, the id "X" gives POPUP_ARENA, and an empty id gives LOBBY_ARENA because
    // it names no room.
    return Make<NavigationModel>(isOnPage && !id.Empty() ? POPUP_ARENA : LOBBY_ARENA, id);
}

// Only the first link picks its target at run time and has a lock here. The others lead to
// LOBBY_ARENA with a fixed id.
const Feature ArenasFeature{
    .parts = RegisterArenas,
    .services = RegisterArenaServices,
    .start = {{StartStage::LATE, Initialize<ILexaroArenaService>}},
    .links = {{.route = TopLevelRoute::GAME_TYPES_LOBBY,
                  .lock = FeatureLocks::ARENAS,
                  .find = FollowArenaLink},
        {TopLevelRoute::DAILY_TOURNAMENT_LOBBY, NavigationViews::LOBBY_ARENA,
            NavigationConstantsIDS::DAILY_TOURNAMENT},
        {TopLevelRoute::RARADID, NavigationViews::LOBBY_ARENA, NavigationConstantsIDS::ARENA_RARADID},
        {TopLevelRoute::SIT_AND_GO_LOBBY_RARADID, NavigationViews::LOBBY_ARENA,
            NavigationConstantsIDS::ARENA_RARADID},
        {TopLevelRoute::SIT_AND_GO_LOBBY_LEXARO, NavigationViews::LOBBY_ARENA,
            NavigationConstantsIDS::ARENA_LEXARO},
        {TopLevelRoute::SIT_AND_GO_LOBBY_WORD_FIND, NavigationViews::LOBBY_ARENA,
            NavigationConstantsIDS::ARENA_DAROREDI}},
};

}
