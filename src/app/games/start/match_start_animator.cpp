/*
 * Drives an animator through triggers and reports back through two callbacks. PlayIntro and
 * PlayOutro store a callback and set a trigger; IntroComplete and OutroStart, called later by clip
 * events, use that callback up. The outro's callback runs after a timer that lasts as long as the
 * clip.
 */
#include "app/games/start/match_start_animator.h"

#include "platform/foundation/log.h"

namespace Lexaro {

void MatchStartPopupAnimator::Describe(PartFields& f) {
    PART_FIELDS(f, MatchStartPopupAnimator, _animatorController);
    f.Method("PlayVSIntro", &MatchStartPopupAnimator::PlayVSIntro);
    f.Method("PlayUIIntro", &MatchStartPopupAnimator::PlayUIIntro);
    f.Method("IntroComplete", &MatchStartPopupAnimator::IntroComplete);
    f.Method("OutroStart", &MatchStartPopupAnimator::OutroStart);
}

void MatchStartPopupAnimator::PlayIntro(int numPlayers, Function<void()> introComplete) {
    _introCompleteCallback = std::move(introComplete);
    _animatorController->SetInt("NumPlayers", numPlayers);
    _animatorController->SetTrigger("PlayIntro");
    // Otherwise the players would be at their places for a frame if the animator has ticked already.
    _animatorController->Advance(0);
}

void MatchStartPopupAnimator::PlayOutro(Function<void()> outroComplete) {
    _outroCompleteCallback = std::move(outroComplete);
    _animatorController->SetTrigger("PlayOutro");
}

void MatchStartPopupAnimator::IntroComplete() {
    // Emptying the member before the call lets the callback start a new intro without losing the
    // function it stores, and makes a repeated event do nothing.
    if (auto callback = std::exchange(_introCompleteCallback, nullptr)) callback();
}

void MatchStartPopupAnimator::OutroStart() {
    _animatorController->SetTrigger("PlayOutroVS");
    _animatorController->SetTrigger("PlayOutroUI");

    float outroSeconds = 0.517f;
    // Only a lone clip on layer 0 with this prefix gives the duration; with two clips, say, 0.517
    // seconds apply.
    if (auto clips = _animatorController->PlayingClips(0);
        clips.size() == 1 && clips[0]->name.Str().starts_with("Outro_")) {
        outroSeconds = clips[0]->length;
    } else {
        Log::Warn("OutroStart: Outro_X_Players clip not found, using default clip length",
            {{"default_length", outroSeconds}});
    }
    if (_outroCompleteCallback) {
        _outro = TickerTimeout(outroSeconds, std::exchange(_outroCompleteCallback, nullptr));
    }
}

}
