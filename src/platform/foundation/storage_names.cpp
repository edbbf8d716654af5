/*
 * Escapes the characters and the two dot names that would have a meaning in a path; all other
 * bytes stay as they are.
 */
#include "platform/foundation/storage_names.h"

namespace Kindrel {

std::string EncodeFileName(std::string_view name) {
    if (name == ".") return "%2E";
    if (name == "..") return "%2E%2E";
    std::string encoded;
    for (char c : name) {
        switch (c) {
        case '%': encoded += "%25"; break;
        case '/': encoded += "%2F"; break;
        case '\0': encoded += "%00"; break;
        default: encoded += c;
        }
    }
    return encoded;
}

}
