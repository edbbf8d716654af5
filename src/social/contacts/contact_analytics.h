// What is reported of a player's way to his contacts: each step has its place in the flow, whichever way he took.
#pragma once
#include "social/api/contacts.h"

namespace Lexaro {

enum class ContactStep { Entry, FindFriends, PhoneNumber, Code, ChooseCards, CardsChosen, CardsRefused };

void ReportContactStep(ContactStep step, AddressBookIntegrationPoint from);

}
