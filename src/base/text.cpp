#include "base/text.h"

namespace Base::Detail {

template <class F>
static void AppendFloat(std::string& out, F value) {
    char digits[64];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}
void Append(std::string& out, double d) { AppendFloat(out, d); }
void Append(std::string& out, float f) { AppendFloat(out, f); }

}
