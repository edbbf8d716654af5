// Small things that the files of this room share.
#pragma once
#include "base/date_time.h"
#include "framework/assets/api/localizable_string.h"

namespace Lexaro {

// The server says "none" with the first or the last of all dates.
inline bool IsRealDate(DateTime date) {
    return date != DateTime::Min() && date != DateTime::Max();
}

inline Text LocalizeIfKey(const Text& text) {
    return text.Empty() ? text : LocalizableString{text, text}.Localize();
}

// Below zero when only the first has it.
inline int FirstWith(bool a, bool b) {
    return int(b) - int(a);
}

}
