// What the harness shows over the game: an editor for tests, and how a test has gone.
#pragma once
#include "base/text.h"

namespace Lexaro::Harness {

void RegisterOverlay();  // the parts of debug/HarnessCanvas
void EditTest(const Base::Text& name);

}
