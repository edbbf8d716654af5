#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature InvitesFeature;  // invitations, and all that the player shows to others

}
