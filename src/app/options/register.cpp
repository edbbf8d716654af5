/*
 * Ties the options popups into the program through one Feature, whose functions register the
 * parts, map navigation views to popup configs and give some popups names for the server's rules.
 * A deep link takes the same path: it becomes a NavigationModel, and the route for its view then
 * builds the popup.
 */
#include "app/options/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "app/options/api/account_popups.h"
#include "app/options/popups.h"
#include "metagame/api/dynamic_content_rule_service.h"

namespace Lexaro {

static void RegisterOptions() {
    RegisterProfileOptionsPopups();
    RegisterLanguagePopups();
    RegisterAccountPopups();
    RegisterPrivacyPopups();
    RegisterPhotoPopups();
}

static void RouteOptionsPopups() {
    using enum NavigationViews;
    Service<GlobalPopupManager> router;
    // This view and the next open the same popup. They differ only in the flag that puts the focus
    // into the name field.
    router->AddPopup(POPUP_PROFILE_OPTIONS,
        [](auto&) { return Make<ProfileOptionsConfig>(/*instantNameSelection=*/false); });
    router->AddPopup(POPUP_PROFILE_OPTIONS_NAME_INPUT,
        [](auto&) { return Make<ProfileOptionsConfig>(/*instantNameSelection=*/true); });
    router->AddPopup(POPUP_LANGUAGE_SELECTION, [](auto&) { return ProfilePopup("UILanguagePopupContent"); });
    router->AddPopup(POPUP_DICTIONARY_LANGUAGE_SELECTION,
        [](auto&) { return Make<PopupConfig>("DictionaryLanguagesPopupContent", "popups/dictionary.ab"); });
    router->AddPopup(POPUP_BLOCKED_LIST, [](auto&) { return ProfilePopup("BlockListPopupContent"); });
    router->AddPopup(POPUP_PRIVACY_OPTIONS, [](auto&) { return ProfilePopup("PrivacyOptionsPopupContent"); });
    router->AddPopup(POPUP_ACCOUNT_RECOVERY, [](auto& nav) { return Make<AccountRecoveryConfig>(nav.Id); });
}

static void NameOptionsPopups() {
    using enum FBUpsellType;
    for (auto type : {SocialVIPAds, FriendsAndFamily, AccountSync, SocialVIPStack}) {
        // The name is built from the enum value, so SocialVIPAds gives
        // "FBConnectUpsellSocialVIPAdsPopup". Renaming a value would change the name under which
        // the popup is found.
        Service<IDynamicContentRuleService>()->RegisterGamePopup(
            Concat("FBConnectUpsell", EnumName(type), "Popup"), Make<FacebookConnectConfig>(type));
    }
    NamePrivacyPopups();
}

const Feature OptionsFeature{
    .parts = RegisterOptions,
    .services = RouteOptionsPopups,
    .popups = NameOptionsPopups,
    .links = {{.route = TopLevelRoute::ACCOUNT,
        .find =
            [](const DeepLinkRoute& link, const Text&) {
                // The link's parameter "s" travels with the navigation model. The route for
                // POPUP_ACCOUNT_RECOVERY creates its config from the model's Id.
                return Make<NavigationModel>(
                    NavigationViews::POPUP_ACCOUNT_RECOVERY, link.GetNamedParam("s"));
            }}},
};

}
