/*
 * Defines PopupsFeature, through which the app's startup reaches all that is set up here. Its
 * first three members point to the functions that register the parts, the services and the popups'
 * names. A popup can be opened in two ways: by a navigation view, which the router maps to a
 * config, or by an id that the dynamic content rules know. The feature's links connect top-level
 * routes to two of those views.
 */
#include "app/popups/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "app/popups/api/app_state_popups.h"
#include "app/popups/api/error_popups.h"
#include "app/popups/api/generic_prompt_popup.h"
#include "app/popups/connection_watch.h"
#include "app/popups/file_chooser.h"
#include "app/popups/info_popups.h"
#include "app/popups/lexaro_errors_service.h"
#include "app/popups/lexaro_toast_service.h"
#include "app/popups/spelled_tiles.h"
#include "app/popups/toast_vm.h"
#include "engine/parts.h"
#include "framework/shell/api/connection_popups.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "metagame/api/dynamic_content_rule_service.h"

namespace Lexaro {

// Opened only by the server's rules.
class OfferwallWarningPopupContent final : public DynamicGamePopupContent {};

static void RegisterPopups() {
    Assets::RegisterData<LexaroToastConfig>("LexaroToastConfig");
    // Templates use these class names as keys, for example "SpelledTiles", so renaming a class
    // here means changing the templates as well.
    REGISTER_PARTS(ErrorPopupContent, GenericPromptPopup, InstantiableGameButtonVM, LexaroDeprecationPopup,
        MaintenancePopupContent, MessagePopupContent, MultipleDeviceErrorPopupContent,
        NetworkDisconnectPopupContent, NetworkErrorMessagePopupContent, NetworkTimeoutPopupContent,
        OfferwallWarningPopupContent, OkCancelErrorPopupContent, PoorConnectionPopupContent,
        QuitAppPopupContent, RateUsAndroidPopupContent, TextErrorMessagePopupContent, ToastTouch, ToastVM,
        UpdateAvailablePopupContent, WelcomeToLexaroVaudryPopupContent, InfoPopupContent, SpelledTiles,
        ZizErrorPopupContent);
    RegisterFileChooser();
}

static void RegisterPopupServices() {
    CommonServiceFactory::Register<IErrorsService, LexaroErrorsService>();
    CommonServiceFactory::Register<IToastService, LexaroToastService>();
    // Has no separate interface, so the class is registered under its own type.
    CommonServiceFactory::Register<ConnectionWatch, ConnectionWatch>();

    Service<GlobalPopupManager> router;
    router->AddPopup(
        NavigationViews::POPUP_QUIT_APPLICATION, [](auto&) { return Make<QuitAppPopupContent::Config>(); });
    // The id must match the one in NameGeneralPopups. It is looked up only when the view is
    // requested, so the popup needn't be registered yet when this line runs.
    router->AddPopup(NavigationViews::POPUP_RATE_US, [](auto&) {
        return Service<IDynamicContentRuleService>()->GetRegisteredPopup("RateUsAndroidPopup");
    });
    // This view shows a native question instead of a popup with a config, so it is added with a
    // callback that takes the outcome.
    router->Add(NavigationViews::POPUP_PUSH_OPTIN, [](auto&, Answer<bool> callback) {
        auto question =
            Service<IDynamicContentRuleService>()->GetRegisteredNativePopup("PushPermissionsInterstitial");
        if (question) question->Display();
        // Tells whether there was a question to display, not how the player answered it.
        callback(question != nullptr);
    });
}

static void NameGeneralPopups() {
    Service<IDynamicContentRuleService> rules;
    for (const char* id : {"RateUsAndroidPopup", "RateUsAndroidPopupDynamic"}) {
        rules->RegisterGamePopup(id, Make<RateUsAndroidPopupContent::Config>(id));
    }
    // "Express" gives the asset InfoHowToPlayExpressPopupContent. The slides of all modes lie in
    // the same archive, so only the asset's name varies.
    auto makeSlides = [](const char* mode) {
        return Make<InfoPopupContent::Config>(
            Concat("InfoHowToPlay", mode, "PopupContent"), "popups/infohowtoplaylexaro/prefabs.ab");
    };
    rules->RegisterGamePopup("InfoPopupExpressHowToPlay", makeSlides("Express"));
    // Registered as a function, because the choice depends on the match that is open when the
    // popup is requested. A finished config would fix the choice at startup. Without a match, the
    // slides are those for "Lexaro".
    rules->KeepGamePopup("InfoPopupLexaroHowToPlay", [makeSlides]() -> Ref<DynamicGamePopupConfig> {
        const auto match = Service<ILexaroGameService>()->Game();
        // The classic mode has no boosts to explain.
        return makeSlides(
            match && GameModeExtensions::IsStreamline(match->GameMode()) ? "Classic" : "Lexaro");
    });
    // The id is the name that the rules use, while the asset and archive say where the content
    // lies. The three don't follow a common pattern, as InfoPopupRaradid with its infotumbler.ab
    // shows, so each has to be spelled out.
    auto registerInfo = [&](const char* id, const char* asset, const char* archive) {
        rules->RegisterGamePopup(id, Make<InfoPopupContent::Config>(asset, archive));
    };
    registerInfo("InfoPopupMeta", "InfoMetaPopupContent", "popups/infometa.ab");
    registerInfo(
        "InfoPopupUnlockedMapleTile", "MapleWoodUnlockedPopupContent", "popups/maplewoodunlocked.ab");
    registerInfo("InfoPopupUnlockedVouchers", "VouchersUnlockedPopupContent", "popups/vouchersunlocked.ab");
    registerInfo("InfoPopupLexaroBoosts", "LexaroBoostsPopupContent", "popups/lexaroboosts.ab");
    registerInfo("InfoPopupRush", "InfoRushPopupContent", "popups/inforush.ab");
    registerInfo("InfoPopupRaradid", "InfoRaradidPopupContent", "popups/infotumbler.ab");
    registerInfo("InfoPopupDaroRedi", "InfoDaroRediPopupContent", "popups/infodaroredi.ab");
    registerInfo("InfoPopupSocial", "InfoSocialPopupContent", "popups/infosocial.ab");
    registerInfo("InfoLeaguesPopupContent", "InfoLeaguesPopupContent", "lobby/arenas/prefabs.ab");
    // "Admin" gives the id GameroomsAdminOnboardingPopup and the asset GameRooms_HowToPlay_Admin.
    // Note the different capitals in the two names.
    for (std::string_view role : {"Admin", "Leader"}) {
        rules->RegisterGamePopup(Concat("Gamerooms", role, "OnboardingPopup"),
            Make<DynamicGamePopupConfig>(Concat("GameRooms_HowToPlay_", role), "popups/gamerooms.ab"));
    }
    rules->RegisterGamePopup("GameroomsTournamentsOnboardingPopup",
        Make<DynamicGamePopupConfig>("GameRooms_HowToPlay_Tournaments", "popups/gamerooms.ab"));
    rules->RegisterGamePopup("OfferwallWarningPopupContent",
        Make<DynamicGamePopupConfig>("OfferwallWarningPopupContent", "popups/offerwall.ab"));
    // The soft and the hard deprecation share one class, and only this flag tells them apart.
    rules->RegisterGamePopup("SoftDeprecationPopup", Make<LexaroDeprecationPopup::Config>(/*isHard=*/false));
    rules->RegisterGamePopup("HardDeprecationPopup", Make<LexaroDeprecationPopup::Config>(/*isHard=*/true));
    rules->RegisterGamePopup("WelcomeToLexaroVaudryPopup", Make<WelcomeToLexaroVaudryPopupContent::Config>());
    rules->RegisterGamePopup("UpdateAvailable", Make<UpdateAvailablePopupContent::Config>());
    // "MainenancePopup" is misspelt, but the server's rules know the popup by this name.
    rules->RegisterGamePopup("MainenancePopup", Make<MaintenancePopupContent::Config>());
    rules->RegisterNativePopup("RateUsInterstitial", Make<RateUsInterstitial>());
}

// The extern declaration in register.h has to be visible here, because a const object in a
// namespace would otherwise be private to this source file. The services start at three different
// stages, so code that runs at the first one can't rely on toasts being initialized.
const Feature PopupsFeature{
    .parts = RegisterPopups,
    .services = RegisterPopupServices,
    .popups = NameGeneralPopups,
    .start = {{StartStage::ANONYMOUS, Initialize<IErrorsService>},
        {StartStage::LATE, Initialize<IToastService>}, {StartStage::COMPLETE, Initialize<ConnectionWatch>}},
    .links = {{TopLevelRoute::RATE_US_POPUP, NavigationViews::POPUP_RATE_US},
        {TopLevelRoute::PUSH_OPTIN_PREPOP, NavigationViews::POPUP_PUSH_OPTIN}},
};

}
