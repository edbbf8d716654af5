#pragma once
#include "framework/shell/api/popup_content.h"
#include "social/api/contacts.h"

namespace Lexaro {

// One step on the way to the player's contacts; it tells whether he went on.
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
