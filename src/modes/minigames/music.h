// Plays the music of short rounds, in the minigames and in other modes. The music fades in and out.
#pragma once
#include "base/routine.h"
#include "modes/api/arena_service.h"

namespace Lexaro {

class MinigameMusic final : public IMinigameMusic {
public:
    MinigameMusic();
    void PlayIntro(const Text& tune) override;
    void PlayOutro() override;

private:
    Routine FadeTo(float volume, float seconds);
    void ApplyVolume();
    void StopTune();

    Text _tune;
    float _volume = 0;
    bool _isPlaying = false;
    bool _shouldPlay = false;  // false while the music fades out
    Routines _fade;
    Connections _connections;
};

}
