/*
 * Connects the screens for starting games with the rest of the client. GamesFeature at the end
 * hands over the three functions that register the parts, the services and the popups for server
 * rules. The router then maps each navigation view to a function that opens a popup or makes its
 * config. The three views for match starts share OpenMatchStartPopup and differ only in the game
 * mode.
 */
#include "app/games/register.h"

#include "app/games/api/start_games_popup.h"
#include "app/games/cards/game_card_service.h"
#include "app/games/language_flag_vm.h"
#include "app/games/language_select_vm.h"
#include "app/games/start/dictionary_mismatch_popup.h"
#include "app/games/start/difficulty_popup.h"
#include "app/games/start/game_language_popup.h"
#include "app/games/start/match_start_animator.h"
#include "app/games/start/match_start_popup.h"
#include "app/games/start/new_game_popup.h"
#include "app/games/start/user_search_popup.h"
#include "app/lobby/api/global_popup_manager.h"
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/records/settings.h"
#include "app/popups/api/error_popups.h"
#include "base/numbers.h"
#include "education/api/onboarding_service.h"
#include "engine/parts.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/chat_room_service.h"
#include "social/api/contacts.h"

namespace Lexaro {

using Services = CommonServiceFactory;

static void RegisterGameParts() {
    REGISTER_PARTS(LanguageFlagVM, LanguageItemVM, LanguageSelectVM);
    RegisterCardViews();
    RegisterDifficultyPopups();
    RegisterExpressPopup();
    RegisterGamesTray();
    RegisterFriendGamePopups();
    RegisterLivePopups();
    RegisterMatchOfTheDayCard();
    RegisterMultiplayerPopups();
    RegisterQuestionPopups();
    REGISTER_PARTS(UserSearchPopupContent, HomeLobbyNewGamePopupContent, LexaroMatchStartPopupContent,
        MatchStartPopupAnimator, DictionaryMismatchConfirmationPopupContent, GameLanguagePopupContent,
        GameLocaleVM);
}

// Picks the popup for starting a game. Without the menu it is the friends page; with it, the home
// lobby's own popup goes before the older mode selection, which has a separate bundle for the
// streamlined mode.
static Ref<PopupConfig> NewGamePopup(bool showMenu) {
    if (!showMenu) return Service<IFriendsPageService>()->PageConfig();
    if (Service<IHomeLobbyService>()->IsEnabled()) return Make<HomeLobbyNewGamePopupContent::Config>();
    const bool isStreamlined = Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    return Make<PopupConfig>("StartGameModeSelectionPopup",
        isStreamlined ? "popups/streamline/startgamemodeselection.ab" : "popups/startgamemodeselection.ab");
}

static bool ShouldShowNewGameMenu() {
    bool isStreamlined = Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    auto& setting =
        isStreamlined ? Settings::StartGameFlowShowMenuStreamline : Settings::StartGameFlowShowMenu;
    // The setting is read each time the popup is about to open, so a changed value counts from the
    // next opening on.
    return setting();
}

// Opens the versus screen for the game or the opponent that `nav` names. Without an id, the player first
// chooses how to start. `callback` is called when the versus screen closes. If another popup opens in its
// place, `callback` is called as soon as that popup is open.
static void OpenMatchStartPopup(GameMode mode, const Ref<NavigationModel>& nav, Answer<bool> callback) {
    // The home lobby's state is passed as `showMenu`, so only two popups are possible from here:
    // the home lobby's popup if it is enabled, otherwise the friends page. The mode selection
    // popup is not reached this way.
    if (nav->Id.Empty()) {
        return GlobalPopupManager::Open(
            NewGamePopup(Service<IHomeLobbyService>()->IsEnabled()), std::move(callback));
    }
    if (nav->Id == "0") {  // nobody has this user id
        auto blocked = Make<ZizErrorPopupContent::SupportConfig>();
        blocked->localizedTitle = "UPLOAD_PHOTO_GENERIC_ERROR_TITLE"_text;
        blocked->localizedMessage = "MATCH_ERROR_BLOCKED"_text;
        return GlobalPopupManager::Open(blocked, std::move(callback));
    }
    auto request = nav.As<LexaroMatchStartNavigationModel>();
    // Only the richer navigation model carries match data. Any other model leaves this null, and
    // then `mode` from the router decides.
    auto data = request ? request->LexaroMatchData : nullptr;
    // The id can also name a game. If it isn't a number it becomes 0, which is no user's id, so
    // the check for blocked users below doesn't apply to a real opponent.
    const int opponentId = ParseNumber<int>(nav->Id).value_or(0);
    // Practice bots and coaches are assigned by the game, so it doesn't matter whether they are blocked.
    const bool isChosenByPlayer = !Service<IBotService>()->IsPracticeBot(opponentId) &&
        !GameModeExtensions::IsCoached(data ? data->GameMode : mode);
    // The check comes before the versus screen is made, so a blocked opponent leads to a message
    // and no match is requested.
    if (isChosenByPlayer && Service<IChatRoomLexaroService>()->IsUserBlocked(opponentId)) {
        auto blocked = Make<MessagePopupContent::Config>();
        blocked->localizedMessage = "CHAT_BLOCKED"_text;
        return GlobalPopupManager::Open(blocked, std::move(callback));
    }
    // Match data from the request is passed on whole, including its own game mode, which may
    // differ from `mode`. The callback goes into the config here, while the branches above hand it
    // to GlobalPopupManager. Each path moves it once and then ends.
    auto config = Make<LexaroMatchStartPopupContent::Config>(
        nav->Id, data ? *data : StartMatchData{.GameMode = mode}, std::move(callback));
    config->IsFromOutside = nav->IsNativeDeepLink;
    // Needs both match data and a running onboarding turn; a plain link to an opponent respects
    // the pause.
    const bool ignorePause = data && Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns();
    Service<IPopupsService>()->OpenPopup(config, /*forceNew=*/false, /*opened=*/nullptr, ignorePause);
}

// These popups appear when a rule in the server's file popups.json says so.
static void RegisterPopupsForRules() {
    constexpr struct {
        const char *name, *asset, *bundle;
    } popups[] = {
        {"StartMultiplayerPopup", "MultiplayerStartGamePopup", "popups/multiplayer.ab"},
        {"FavouriteOpponentPopup", "FavouriteOpponentPopupContent", "globals/prefabs.ab"},
        {"PlayAFriendPopup", "PlayAFriendPopupContent", "popups/social.ab"},
        {"PlayWithFriendsPopup", "PlayWithFriendsPopupContent", "popups/playwithfriends.ab"},
        {"InfoPopupFavorites", "FavoritesPopupContent", "popups/favorites.ab"},
    };
    Service<IDynamicContentRuleService> rules;
    // The config is made once, at registration, whereas the router's functions below make a new
    // one for each opening.
    for (auto& [name, asset, bundle] : popups) {
        rules->RegisterGamePopup(name, Make<DynamicGamePopupConfig>(asset, bundle));
    }
    // Both rule names lead to the same kind of popup, so rules with either name work.
    for (const char* name : {"PlayWithMultiFriendsPopup", "PlayWithMultiFriendsDynamicPopup"}) {
        rules->RegisterGamePopup(name, Make<PlayMultiFriendsPopupConfig>());
    }
}

static void RegisterGameServices() {
    Services::Register<IGameCardService, GameCardService>();

    using enum NavigationViews;
    Service<GlobalPopupManager> router;
    // bind_front fixes the mode and leaves the navigation model and the callback to the router.
    // Add is for functions that open something themselves, as this one may choose between several
    // popups; AddPopup takes functions that only return a config.
    router->Add(POPUP_MATCH_START, std::bind_front(OpenMatchStartPopup, GameMode::MODERN));
    router->Add(POPUP_CLASSIC_MATCH_START, std::bind_front(OpenMatchStartPopup, GameMode::CLASSIC));
    router->Add(POPUP_EXPRESS_MATCH_START, std::bind_front(OpenMatchStartPopup, GameMode::EXPRESS));
    // The menu setting is asked inside the lambda, at opening time. Asking it here would freeze
    // the answer at startup.
    router->AddPopup(
        POPUP_START_GAME_MODE_SELECTION, [](auto&) { return NewGamePopup(ShouldShowNewGameMenu()); });
    router->AddPopup(
        POPUP_SELECT_AI_DIFFICULTY, [](auto&) { return Make<SelectAIDifficultyPopupContent::Config>(); });
    router->AddPopup(POPUP_SELECT_GAMEMODE_EXPRESS, [](auto&) {
        return Make<PopupConfig>("SelectGameModeExpressPopupContent", "popups/gamemodeexpressselect.ab");
    });
    router->AddPopup(
        POPUP_GAME_LANGUAGE_SELECTION, [](auto&) { return Make<GameLanguagePopupContent::Config>(); });
}

// Both links point to views that RegisterGameServices gives a popup, so removing one there would
// leave its link without a target. The card service is registered in the same function and
// initialized only in the LATE stage.
const Feature GamesFeature{
    .parts = RegisterGameParts,
    .services = RegisterGameServices,
    .popups = RegisterPopupsForRules,
    .start = {{StartStage::LATE, Initialize<IGameCardService>}},
    .links = {{TopLevelRoute::SELECT_GAMEMODE_POPUP, NavigationViews::POPUP_SELECT_GAMEMODE_EXPRESS},
        {TopLevelRoute::SELECT_AI_DIFFICULTY, NavigationViews::POPUP_SELECT_AI_DIFFICULTY}},
};

}
