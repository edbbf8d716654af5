// Reports to analytics how players find the coach and what the coach tells them.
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
void SendGlossaryOpened(int flowOrder);  // also for a topic in the glossary
void SendGlossaryTopicPressed(const Text& topicKey, int flowOrder);

void SendCoachTooltipShown(const std::vector<Text>& feedbackKeys, bool isPraise);
void SendCoachTooltipScroll(const Text& feedbackKey, int order);  // from 1

}
