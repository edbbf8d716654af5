// Whom somebody knows: a file of address cards (vCard), as phones and mail programs write them.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct Contact {
    Text Name;
    std::vector<Text> Phones;  // as they are written there
};

// those with a phone; none for a file of another kind
std::vector<Contact> ReadAddressCards(std::string_view file);

}
