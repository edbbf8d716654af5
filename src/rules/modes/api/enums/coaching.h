// Enumerations for the coach's glossary.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Tells how to read the Content of an EducationGlossaryItemBlock, whose type is Unknown until it
// is set.
enum class EducationGlossaryContentType : int32_t {
    Unknown = 0,
    Text = 1,
    Hyperlink = 2,
    Image = 3,
    Video = 4,
};
ENUM_NAMES(EducationGlossaryContentType, Unknown, Text, Hyperlink, Image, Video)

}
