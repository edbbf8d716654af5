// The feature for friends in the player's address book.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ContactsFeature;

}
