#include "social/api/social_player_model.h"

namespace Lexaro {

const RecordType SocialLayoutConfig::record = RecordType::Of<SocialLayoutConfig>("SocialLayoutConfig", nullptr, {
    {1, "enabledPastOpponents", &SocialLayoutConfig::enabledPastOpponents},
    {2, "pastOpponentsLevelThreshold", &SocialLayoutConfig::pastOpponentsLevelThreshold},
});

}
