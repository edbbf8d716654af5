#pragma once
#include "base/text.h"

namespace Lexaro::Harness {

void RegisterOverlay();  // debug/HarnessCanvas
void EditTest(const Base::Text& name);

}
