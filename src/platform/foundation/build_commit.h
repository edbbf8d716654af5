// The commit from which this program was built, such as "309ba5075". After it follows "-dirty" if the source
// had other changes. tools/build writes it to a file beside the program, so that a new commit doesn't change
// any source file. It is empty if the program was built without git.
#pragma once
#include "base/text.h"

namespace Kindrel {

Base::Text BuildCommit();

}
