// Settings of the lobby and its cards.
#pragma once
#include "app/lobby/api/enums/lobby.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

inline const Setting<bool> ActiveUnselectedFooterText{"active-unselected-footer-text", true};
inline const Setting<OrderedMap<Text, Text>> BotAiList{"bot-ai-list"};
// Where the button that leads to a feature is. Without this setting, some features have their own default.
inline const Setting<FeatureAccessPointLocation> FeatureAccessPoint{
    "FeatureAccessPointLocation_{}", FeatureAccessPointLocation::NONE};
inline const Setting<bool> FooterEventsLobbyTabNewIcon{"footer-eventslobby-tab-new-icon", true};
// In seconds. Without the setting, each kind of card has its own value.
inline const Setting<float> GameCardAboutToExpire{"game-card-about-to-expire"};
inline const Setting<float> HomeLobbyBannerDismissTime{"home-lobby-banner-dismiss-time", 5};  // seconds
inline const Setting<bool> HomeLobbyEnableAutomaticRecommendedMatchesRefresh{
    "home-lobby-enable-automatic-recommended-matches-refresh", true};
inline const Setting<bool> HomeLobbyEnabled{"home-lobby-enabled"};
inline const Setting<bool> HomeLobbyNewCarousel{"home-lobby-new-carousel"};
inline const Setting<std::vector<Text>> HomeLobbyV2FilterFtues{"home-lobby-v2-filter-ftues"};
inline const Setting<bool> IdfaAskLaterButtonEnabled{"idfa-ask-later-button-enabled", true};
inline const Setting<Text> IdfaPromptAuthGateText{
    "idfa-prompt-auth-gate-text", "AUTOLOGIN_IDFA_SCREEN_CONTENT"};
// In hours.
inline const Setting<double> ReactivatedUserHomeLobbyFtueCooldown{
    "reactivated-user-home-lobby-ftue-cooldown", 1.0};
inline const Setting<bool> StartGameFlowShowMenu{"start-game-flow-show-menu", true};
inline const Setting<bool> StartGameFlowShowMenuStreamline{"start-game-flow-show-menu-streamline", true};

}
