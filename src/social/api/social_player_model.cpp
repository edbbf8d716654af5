/*
 * Gives the two settings of SocialLayoutConfig the numbers 1 and 2.
 */
#include "social/api/social_player_model.h"

namespace Lexaro {

RECORD(SocialLayoutConfig, enabledPastOpponents = 1, pastOpponentsLevelThreshold = 2);

}
