/*
 * Turns a step on the way to connecting the address book into an analytics event, and publishes
 * it. Two constant tables, indexed by the enums, hold the texts: one for the place from which the
 * player came, one for the step. ReportContactStep describes the entry with the first table and
 * the later steps with the second. It then adapts the previous screen and the place in the flow to
 * the way the player took.
 */
#include "social/contacts/contact_analytics.h"

#include "base/member_table.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

namespace {

struct ContactEntry {
    const char *Name, *Category, *Subcategory;
};

// Indexed by AddressBookIntegrationPoint. The columns: name, category, subcategory.
constexpr ContactEntry ContactEntries[] = {
    {"search_friends", "friends", "search_friends"},
    {"social_vip", "social", ""},
    {"profile_settings", "settings", ""},
    {"LOBBY_HOME", "home", "carousel_card"},
    {"LOBBY_HOME", "home", "active_game_card"},
    {"invite_friends", "social", ""},
    {"end_of_turn_tray", "end_of_turn", "end_of_turn_tray"},
    {"play_with_friends", "friends", "play_with_friends"},
    {"abc_dycon_primer", "abc", ""},
    {"abc_dycon_primer", "abc", ""},
};
// The tables are read by enum value without a check of the range, so a new member without a row
// must break the build. Only the number of rows is compared: a row in the wrong place still
// compiles and reports wrong names.
static_assert(std::size(ContactEntries) == CountMembersFrom<AddressBookIntegrationPoint(0)>());

struct ContactScreen {
    const char *Name, *Previous;
    std::string_view Interaction;
    const char* Object;
    int FlowOrder;
};

// Indexed by ContactStep. The columns: name, previous screen, interaction, its object, place in the flow.
constexpr ContactScreen ContactScreens[] = {
    {nullptr, nullptr, UIInteractionType::Tap, "abc_flow_entry", 1},
    {"abc_connect_start", nullptr, UIInteractionType::Load, "screen", 2},
    {"abc_phone_verification", "abc_connect_start", UIInteractionType::Load, "screen", 3},
    {"abc_code_verification", "abc_phone_verification", UIInteractionType::Load, "screen", 4},
    {"abc_verification_done", "abc_code_verification", UIInteractionType::Load, "screen", 5},
    {"abc_native_permission_popup", "abc_verification_done", UIInteractionType::Tap, "ok", 6},
    {"abc_native_permission_popup", "abc_verification_done", UIInteractionType::Tap, "refuse", 6},
};
static_assert(std::size(ContactScreens) == CountMembersFrom<ContactStep::Entry>());

}

void ReportContactStep(ContactStep step, AddressBookIntegrationPoint from) {
    const auto& entry = ContactEntries[size_t(from)];
    const auto& screen = ContactScreens[size_t(step)];
    const bool isEntry = step == ContactStep::Entry;
    const bool isPhoneNumberLink = from == AddressBookIntegrationPoint::DEEP_LINK_TO_VALIDATE_PHONE;
    // This link leads straight to the phone number and skips ContactStep::FindFriends.
    const int skippedSteps = isPhoneNumberLink && !isEntry ? 1 : 0;
    // The step's row has no name for Entry, so the name and category come from the place where the
    // player started. With the phone number link, PhoneNumber is reported as place 3 - 1 = 2 and
    // Code as 4 - 1 = 3, while Entry stays at 1.
    UIAnalyticsModel event{.ScreenId = isEntry ? entry.Name : screen.Name,
        .ScreenName = isEntry ? entry.Name : screen.Name,
        .ScreenType = UIScreenType::Screen,
        .ScreenCategory = isEntry ? entry.Category : "abc",
        .InteractionType = screen.Interaction,
        .InteractionObject = screen.Object,
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = "abc_connect_flow",
        .FlowOrder = screen.FlowOrder - skippedSteps};
    if (isEntry) {
        event.ScreenSubcategory = entry.Subcategory;
    } else if (step == ContactStep::FindFriends || (isPhoneNumberLink && step == ContactStep::PhoneNumber)) {
        event.PreviousScreenName = entry.Name;
    } else {
        event.PreviousScreenName = screen.Previous;
    }
    AnalyticsModule().Publish(event);
}

}
