// Reads contacts from a file of address cards (vCard), which phones and mail programs can write.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct Contact {
    Text Name;
    std::vector<Text> Phones;  // as written in the file
};

// Returns only contacts with a phone number. Returns none if the file has another format.
std::vector<Contact> ReadAddressCards(std::string_view file);

}
