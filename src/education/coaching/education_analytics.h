// What analytics hear of the way to the coach, and of his advice.
#pragma once
#include "framework/shell/api/popup_analytics.h"
#include "modes/api/enums/events_lobby.h"

namespace Lexaro::EducationAnalytics {

enum class CardClick { LOBBY, CREATE, CONTINUE };

Ref<PopupContentAnalyticsModel> LobbyScreen();
Ref<PopupContentAnalyticsModel> GlossaryScreen();
Ref<PopupContentAnalyticsModel> TopicScreen(const Text& topicKey);

void SendEventsLobbyPressed(EventsLobbyContainerId container);
void SendEducationCardClicked(CardClick result, const Text& section);
void SendStatsPressed();

void SendGlossaryPressed();
void SendGlossaryOpened(int flowOrder);  // or one of its topics
void SendGlossaryTopicPressed(const Text& topicKey, int flowOrder);

void SendCoachTooltipShown(const std::vector<Text>& feedbackKeys, bool isPraise);
void SendCoachTooltipScroll(const Text& feedbackKey, int order);  // the first is 1

}
