/*
 * Turns event objects into what analytics needs of them: a name, a map of parameters and, for some
 * events, a list of index texts. Two events build their names from enumeration members, and the
 * index lists shown here begin with the event's name. The maps copy the fields under fixed
 * parameter names and leave out none that are empty.
 */
#include "sdk/analytics/api/framework_events.h"

#include "base/unicode.h"

namespace Harbix {

// Names sent to the collector are derived from the enumerators themselves, so renaming an
// enumerator also renames the event: MODERN becomes "modern".
static Text LowerName(auto member) {
    return ToLower(EnumName(member));
}

Value::Map ClientBrandAssignmentEvent::ToEventSpec() const {
    return {{"iso", iso}, {"country", country}, {"brand", brand}, {"is_forced", isForced}};
}
Value::Map AdsInterstitialEvent::ToEventSpec() const {
    return {{"event", Event}};
}
Value::Map GameTriggerInvokedEvent::ToEventSpec() const {
    return {{"trigger", Trigger}};
}

Value::Map ScreenInteractionEvent::ToEventSpec() const {
    return {{"interaction_type", InteractionType}, {"interaction_category", InteractionCategory},
        {"interaction_trigger", InteractionTrigger}, {"previous_screen_name", PreviousScreenName},
        {"screen_name", ScreenName}, {"entity_name", EntityName}, {"button_category", ButtonCategory},
        {"button_name", ButtonName}, {"button_id", ButtonID}, {"entity_category", EntityCategory},
        {"entity_id", EntityID}, {"flow_order", FlowOrder}, {"flow_identifier", FlowIdentifier},
        {"screen_content", ScreenContent}};
}

std::vector<Text> ScreenInteractionEvent::GetEventIndices() const {
    // These three are present even when their texts are empty, so a consumer can rely on their
    // positions. Only the button's name is optional, and it comes last.
    std::vector<Text> indices{GetAnalyticsEventName(), InteractionType, EntityName};
    if (!ButtonName.Empty()) indices.push_back(ButtonName);
    return indices;
}

Text RoundExtensionEvent::GetAnalyticsEventName() const {
    return Concat("round_extension_", LowerName(EventName));
}

// "game_yype" is misspelt, but the collector knows the parameter by this name.
Value::Map RoundExtensionEvent::ToEventSpec() const {
    return {{"game_yype", GameType}, {"game_mode", GameMode}, {"tier_id", TierId}, {"room_id", RoomId},
        {"storefront_listing_id", StorefrontListingId}, {"boost_type", BoostType}};
}

TurnScoreEvent::TurnScoreEvent(
    ::Lexaro::GameType gameType, ::Lexaro::GameMode mode, Lexaro::CELEBRATION_STATES state)
    : GameAnalyticsEvent(gameType, mode) {
    using enum Lexaro::CELEBRATION_STATES;
    // The text chosen here goes into both the event's name and its "state" parameter, so a change
    // affects both.
    switch (state) {
        case TIER_ONE: State = "twenty"; break;
        case TIER_TWO: State = "thirty"; break;
        case TIER_THREE: State = "fourty"; break;  // misspelt, but the collector knows it by this name
        case TIER_FOUR: State = "fifty"; break;
        default: State = "zero";
    }
}

Text TurnScoreEvent::GetAnalyticsEventName() const {
    // For LEXARO, MODERN and TIER_THREE this gives "turn_score_lexaro_modern_fourty".
    return Concat("turn_score_", LowerName(GameType), '_', LowerName(GameMode), '_', State);
}
Value::Map TurnScoreEvent::ToEventSpec() const {
    return {{"game_type", GameType}, {"game_mode", GameMode}, {"state", State}};
}

std::vector<Text> DuelsTrackCompletedEvent::GetEventIndices() const {
    // Without a tree the style is left out too, so the list has either one element or three.
    if (TreeId == nullptr) return {GetAnalyticsEventName()};
    return {GetAnalyticsEventName(), ToLower(StyleID), ToLower(TreeId)};
}

Value::Map ConnectivityIssueEvent::ToEventSpec() const {
    return {{"tournament_id", TournamentId}, {"user_id", UserId}, {"round", Round},
        {"disconnection_type", DisconnectionType}, {"timestamp", TimeStamp}};
}

}
