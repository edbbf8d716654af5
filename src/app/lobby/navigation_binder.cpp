/*
 * Turns a tap into a request to the navigation service. OnNavigate builds a model from the bound
 * view and id, and may replace it or leave early if the view is a versus screen with match data.
 * After that it runs the bound action, sends the request, and runs a second action once the
 * request has succeeded.
 */
#include "app/lobby/navigation_binder.h"

#include "app/games/api/game_create_source.h"
#include "app/games/api/start_match.h"
#include "education/api/education_service.h"
#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_model.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void NavigationBinder::Describe(PartFields& f) {
    PART_FIELDS(
        f, NavigationBinder, _view, _id, _player, _startMatchData, _onNavigate, _onNavigationCompleted);
}

void NavigationBinder::OnNavigate() {
    if (!CommonServiceFactory::ServiceRegistered<INavigationService>()) {
        return Log::Warn("Could not navigate to the specified navigation as the service doesn't exist.");
    }
    Service<INavigationService> navigation;
    auto player = _player.GetValue().As<LexaroPlayerModel>();
    auto nav = Make<NavigationModel>(_view, player ? Text(Concat(player->UserId)) : _id);

    if (_view == NavigationViews::POPUP_MATCH_START || _view == NavigationViews::POPUP_EXPRESS_MATCH_START) {
        // Set before the match data is read, because the lesson below passes it on.
        if (auto* source = node->GetInParents<GameCreateSource>()) GameCreateFunnel() = source->GameSource;
        if (auto data = _startMatchData.GetValue<Ref<StartMatchData>>()) {
            // This return and the next one skip _onNavigate and _onNavigationCompleted, since the
            // player goes elsewhere than to _view.
            if (player && Service<IBotService>()->IsPracticeBot(player->UserId)) {
                return navigation->Navigate(NavigationViews::POPUP_SELECT_AI_DIFFICULTY);
            }
            if (GameModeExtensions::IsCoached(data->GameMode) &&
                Service<IEducationService>()->IsFeatureActive()) {
                // Continues the running lesson, or begins a new one.
                return Service<IEducationService>()->OpenGame(GameCreateFunnel(), "", nullptr);
            }
            nav = Make<LexaroMatchStartNavigationModel>(nav->Id, data);
        }
    }
    _onNavigate.InvokeAction();
    // The binder may be gone by the time the answer comes, hence the weak pointer.
    navigation->Navigate(nav, [self = Weak(this)](bool success) {
        if (success && self) self->_onNavigationCompleted.InvokeAction();
    });
}

}
