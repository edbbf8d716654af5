#pragma once

namespace Harbix {

void RegisterBinders();

}
