// Keeps clicks away from what has just appeared by itself, until the player has had time to see it. Also
// tells whether the player may be looking at the screen.
#pragma once

namespace Engine {

// Call this when something appears by itself, such as a popup. For 0.7 seconds, clicks and the keys that
// could answer it are then ignored, because they were meant for what was there before. Nothing is ignored
// if the player has just clicked or pressed a key, since that is what made it appear. But players who skip an
// animation click again and again: after one, pass true, and the next click is ignored, too.
void IgnoreHastyClicks(bool wasSkippable = false);
double SecondsSinceInput();  // seconds since the player last clicked, typed or moved the pointer

// Whether the player may be looking at something that appeared at the time `since`: it is new, or there was
// input a short time ago. Endless animations pause otherwise.
bool IsLookedAt(double since);

}
