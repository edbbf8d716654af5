/*
 * Builds the events about the coach's lobby, glossary, statistics and speech bubble, and publishes
 * them. MakeEvent takes the screen from where the player is and fills in the fields that all these
 * events share; the public functions then add or replace what differs, and Send passes the result
 * on. Events from the speech bubble take a detour through SendFromTooltip, which replaces the
 * screen. The popup models at the top are only built here and handed to the caller.
 */
#include "education/coaching/education_analytics.h"

#include "base/json.h"

namespace Lexaro::EducationAnalytics {

namespace {

using namespace UIInteractionType;

constexpr const char* Category = "education";
constexpr const char* GlossaryFlow = "education_glossary";
constexpr const char* TooltipFlow = "education_coach_tooltip";

UIAnalyticsModel MakeEvent(std::string_view interaction, Text object, Text flow, int flowOrder) {
    UIAnalyticsModel event;
    // Comes first, so that callers can afterwards overwrite single screen fields, such as the
    // section, without losing their values again.
    Service<IScreenContextService>()->FillInScreens(event);
    event.InteractionType = interaction;
    event.InteractionObject = std::move(object);
    event.InteractionObjectCategory = UIInteractionObjectCategory::Display;
    event.FlowName = std::move(flow);
    event.FlowOrder = flowOrder;
    return event;
}

void Send(const UIAnalyticsModel& event) {
    AnalyticsModule().Publish(event);
}

// For analytics, the coach's speech bubble is a screen of its own.
void SendFromTooltip(UIAnalyticsModel event, const char* screen, const Value& content) {
    // The event still describes the screen beneath the bubble. These fields must be replaced
    // together, and the section emptied, or the two screens would be mixed in one event.
    event.ScreenId = event.ScreenName = screen;
    event.ScreenType = UIScreenType::Popup;
    event.ScreenCategory = Category;
    event.ScreenSubcategory = "game";
    event.ScreenSection = {};
    event.ScreenContent = ToJson(content);
    Send(event);
}

Value DescribeFeedback(const Text& key, int order) {
    // The position is sent as text: 2 becomes "2".
    return Value::Map{{"key", key}, {"order", Text(Concat(order))}};
}

}

Ref<PopupContentAnalyticsModel> LobbyScreen() {
    return Make<PopupContentAnalyticsModel>("LOBBY_EDUCATION", "LOBBY_EDUCATION", UIScreenType::Screen,
        Category, "lobby", "education_lobby", "extras");
}

Ref<PopupContentAnalyticsModel> GlossaryScreen() {
    return Make<PopupContentAnalyticsModel>(
        "glossary_education", "glossary_education", UIScreenType::Screen, Category, "glossary", GlossaryFlow);
}

Ref<PopupContentAnalyticsModel> TopicScreen(const Text& topicKey) {
    return Make<PopupContentAnalyticsModel>(
        topicKey, topicKey, UIScreenType::Popup, Category, "glossary", GlossaryFlow);
}

void SendEventsLobbyPressed(EventsLobbyContainerId container) {
    auto event = MakeEvent(Tap, "enter_education_card", "enter_education_lobby", 1);
    event.ScreenSection = EnumName(container);
    event.ScreenContent = "button_content:Education";
    Send(event);
}

void SendEducationCardClicked(CardClick result, const Text& section) {
    struct Interaction {
        const char *object, *flow;
    };
    static constexpr Interaction interactions[] = {
        // In the order of CardClick.
        {.object = "enter_education_card", .flow = "enter_education_lobby"},
        {.object = "start_practice_card", .flow = "start_education_practice"},
        {.object = "continue_practice_card", .flow = "enter_education_practice"},
    };
    // The value of the enum is the index: CONTINUE is 2 and picks the third row. A new CardClick
    // needs its row at the same position.
    auto [object, flow] = interactions[int(result)];
    auto event = MakeEvent(Tap, object, flow, 1);
    event.ScreenSection = section;
    Send(event);
}

void SendStatsPressed() {
    Send(MakeEvent(Tap, "stats_card", "education_stats", 1));
}
void SendGlossaryPressed() {
    Send(MakeEvent(Tap, "glossary_card", GlossaryFlow, 1));
}
void SendGlossaryOpened(int flowOrder) {
    Send(MakeEvent(Load, "screen", GlossaryFlow, flowOrder));
}
void SendGlossaryTopicPressed(const Text& topicKey, int flowOrder) {
    Send(MakeEvent(Tap, topicKey, GlossaryFlow, flowOrder));
}

void SendCoachTooltipShown(const std::vector<Text>& feedbackKeys, bool isPraise) {
    Value::List items;
    // The size is read before the item is added, so counting begins at 1: two keys get the orders
    // "1" and "2".
    for (auto& key : feedbackKeys) items.push_back(DescribeFeedback(key, int(items.size()) + 1));
    const char* screen = isPraise ? "coach_tooltip_praise" : "coach_tooltip_mistake";
    SendFromTooltip(MakeEvent(Load, "screen", TooltipFlow, 1), screen, Value::Map{{"message_key", items}});
}

void SendCoachTooltipScroll(const Text& feedbackKey, int order) {
    // The first page of the bubble is reported as the mistake and the later ones as warnings:
    // order 1 gives "coach_tooltip_mistake", order 2 "coach_tooltip_warnings".
    const char* screen = order > 1 ? "coach_tooltip_warnings" : "coach_tooltip_mistake";
    SendFromTooltip(
        MakeEvent(Scroll, "coach_tooltip", TooltipFlow, 2), screen, DescribeFeedback(feedbackKey, order));
}

}
