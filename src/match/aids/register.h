/*
 * Declares RegisterMatchAids, which takes no arguments and returns nothing.
 */
#pragma once

namespace Lexaro {

void RegisterMatchAids();

}
