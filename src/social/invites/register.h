// The feature for invitations to the game, and for what the player shares with other people.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature InvitesFeature;

}
