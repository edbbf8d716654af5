// The popups that lead the player through connecting the address book, and the list of contacts.
#pragma once
#include "framework/shell/api/popup_content.h"
#include "social/api/contacts.h"

namespace Lexaro {

// `Done` gets true if the player goes on to the next step.
struct ContactStepConfig : PopupConfig {
    Answer<bool> Done;

    ContactStepConfig(Text asset, Answer<bool> done)
        : PopupConfig(std::move(asset), "popups/addressbook.ab"), Done(std::move(done)) {}
};

struct ContactListConfig : PopupConfig {
    AddressBookIntegrationPoint From;

    explicit ContactListConfig(AddressBookIntegrationPoint from)
        : PopupConfig("AddressBookContactListPopupContent", "popups/addressbook.ab"), From(from) {}
};

void RegisterContactPopups();

}
