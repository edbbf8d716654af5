/*
 * Declares RegisterBoosts, which takes no arguments and returns nothing.
 */
#pragma once

namespace Lexaro {

void RegisterBoosts();

}
