// The popups that lead the player through connecting the address book, and the list of contacts.
#pragma once
#include "framework/shell/api/popup_content.h"
#include "social/api/contacts.h"

namespace Lexaro {

// `OnFinished` gets true if the player goes on to the next step.
struct ContactStepConfig : PopupConfig {
    Answer<bool> OnFinished;

    ContactStepConfig(Text asset, Answer<bool> onFinished)
        : PopupConfig(std::move(asset), "popups/addressbook.ab"), OnFinished(std::move(onFinished)) {}
};

struct ContactListConfig : PopupConfig {
    AddressBookIntegrationPoint From;

    explicit ContactListConfig(AddressBookIntegrationPoint from)
        : PopupConfig("AddressBookContactListPopupContent", "popups/addressbook.ab"), From(from) {}
};

void RegisterContactPopups();

}
