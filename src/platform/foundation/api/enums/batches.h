// The methods of HTTP requests.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// NetworkRequestConfig has makers for Get, Post, Put and Delete; for Head and Patch, set its
// HttpMethod field.
enum class HttpMethod : int32_t {
    Get = 0,
    Head = 1,
    Post = 2,
    Put = 3,
    Delete = 4,
    Patch = 5,
};
ENUM_NAMES(HttpMethod, Get, Head, Post, Put, Delete, Patch)

}
