// Replaces the tokens in texts, such as "[USER_NAME]", with what they stand for.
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

// What the tokens of a text may refer to, besides the player.
struct TextSubjects {
    Ref<Lexaro::BasePlayer> Player{};  // another player; with Game, the opponent in that game
    Ref<Lexaro::GameDetailDto> Game{};
    Ref<Lexaro::ChallengeDto> Challenge{};
    Ref<AchievementDto> Achievement{};
};

class ITokenizationService : public virtual IBaseService {
public:
    virtual Text Tokenize(const Text& text) = 0;
    virtual Text TokenizeAbout(const Text& text, const TextSubjects& subjects) = 0;
};

}
