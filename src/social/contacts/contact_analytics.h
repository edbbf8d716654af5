// Reports to analytics how far the player gets on the way to connecting the address book.
#pragma once
#include "social/api/contacts.h"

namespace Lexaro {

enum class ContactStep { Entry, FindFriends, PhoneNumber, Code, ChooseCards, CardsChosen, CardsRefused };

void ReportContactStep(ContactStep step, AddressBookIntegrationPoint from);

}
