#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {
struct BasePlayer;
struct ChallengeDto;
struct GameDetailDto;
}

namespace Kindrel {
struct AchievementDto;
}

namespace Harbix {

// Whom and what a text speaks of, besides the player.
struct TextSubjects {
    Ref<Lexaro::BasePlayer> Player{};  // also the opponent in the game
    Ref<Lexaro::GameDetailDto> Game{};
    Ref<Lexaro::ChallengeDto> Challenge{};
    Ref<AchievementDto> Achievement{};
};

// Fills in what stands in square brackets: "[USER_NAME]".
class ITokenizationService : public virtual IBaseService {
public:
    virtual Text Tokenize(const Text& text) = 0;
    virtual Text TokenizeAbout(const Text& text, const TextSubjects& subjects) = 0;
};

}
