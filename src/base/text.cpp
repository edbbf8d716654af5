/*
 * Lets Concat and Join write floating-point numbers by way of NumberText.
 */
#include "base/text.h"

#include "base/numbers.h"

namespace Base::Detail {

void Append(std::string& out, double d) {
    out += NumberText(d);
}
void Append(std::string& out, float f) {
    out += NumberText(f);
}

}
