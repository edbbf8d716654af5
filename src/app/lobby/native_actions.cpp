/*
 * Carries out navigation targets that are actions rather than lobby views: help, Facebook, rating,
 * the store page, push notifications, links and dynamic content. RunNativeAction deals first with
 * the targets that need no id and returns. The others need one, and without it nothing happens.
 */
#include "app/lobby/native_actions.h"

#include "app/startup/api/web_pages.h"
#include "base/numbers.h"
#include "engine/device.h"
#include "framework/shell/api/trigger_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/services/api/account_service.h"
#include "sdk/care/api/customer_care.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"
#include "social/api/contacts.h"
#include "social/api/facebook_connect_event.h"

namespace Lexaro {

using enum NavigationViews;

static void ConnectFacebook(NavigationViews from) {
    if (Service<IFacebookService>()->IsConnected()) return;
    // The event is published from the answer, so it can tell whether the connection succeeded. The
    // view is captured by value because the answer may come after this function has returned.
    Service<IAccountService>()->ConnectFacebook([from](bool connected) {
        using enum FacebookConnectEvent::InteractionOrigin;
        auto origin = Undefined;
        if (from == LOBBY_HOME) {
            origin = HomeLobby;
        } else if (from == LOBBY_SOCIAL) {
            origin = SocialFeed;
        } else if (from == GAME_LEXARO) {
            origin = GameTray;
        }
        // From other views the player is connected all the same, but no event is published.
        if (origin == Undefined) return;
        Service<IDataEventService>()->Publish(FacebookConnectEvent(
            Service<IAccountService>()->UserId(), origin, InteractionType::CLICK, connected));
    });
}

static void ShowDynamicContent(const Text& id) {
    // The id arrives as text: "42" is passed on as 42, while one that isn't a number is only
    // logged.
    if (auto number = ParseNumber<int>(id)) {
        Service<ITriggerService>()->DynamicLinkToID(*number);
    } else {
        Log::Warn("Unable to deeplink to dynamic content id", {{"content_id", id}});
    }
}

void RunNativeAction(const NavigationModel& nav, NavigationViews from) {
    switch (nav.View) {
        case HELP: return Service<ICustomerSupportApi>()->ShowHelp();
        case FACEBOOK_CONNECT: return ConnectFacebook(from);
        case FACEBOOK_INVITE: return Service<IFacebookService>()->Invite();
        case RATE_US: return Corvane::SdkService<Corvane::CoreApi>()->RequestAppReview();
        // The cast drops the result of OpenUrl, so that a void function can return the expression.
        case APP_STORE_PAGE: return void(System::OpenUrl(WebPages::ApplicationUpdate()));
        case PUSH_OPTIN: return Service<IPushNotificationService>()->PromptForPushOrOptions();
        default: break;
    }
    if (nav.Id.Empty()) return;
    if (nav.View == URL) System::OpenUrl(nav.Id);
    if (nav.View == DYNAMIC) ShowDynamicContent(nav.Id);
    if (nav.View == FAQ_SECTION) Service<ICustomerSupportApi>()->ShowFAQSection(nav.Id);
    if (nav.View == FAQ_ARTICLE) Service<ICustomerSupportApi>()->ShowFAQ(nav.Id);
}

}
