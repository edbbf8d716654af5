// What comes by itself is seen before it takes a click: one in its first moment was meant for what stood there before.
// Call it when such a thing appears. It changes nothing for what the player's own click or key has just brought.
#pragma once

namespace Engine {

void AwaitFirstLook();
double HandRestsFor();  // seconds without a press, a key or a movement

// Whether somebody may be looking at what came at that time: the hand has moved a while ago at most, or it is new. What moves without
// an end rests otherwise.
bool IsLookedAt(double since);

}
