// Files for the server that people edit: content/server.
#pragma once
#include "base/files.h"
#include "base/json.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

std::filesystem::path ContentFolder();  // beside the program
std::filesystem::path ContentFile(std::string_view name);  // of its folder "server"
void UseTestEconomy();  // prices, levels and gifts of src/server/test_economy hold in place of what designers work on
OrderedMap<Text, Text> ReadSettings();                     // as clients are told them
void OverrideSetting(const Text& key, const Text& value);  // for tests

// Changes with each edit of a file: who keeps what he has made of one asks whether it still holds.
std::filesystem::file_time_type EditDate(std::string_view name);

// Read anew each time: what is edited holds from the next request on. Throws IoError and FormatError.
template <class T>
JsonResult<T> ReadContent(std::string_view name) {
    auto path = ContentFile(name);
    auto file = ReadFile(path);
    if (!file) throw IoError("Cannot read " + path.string());
    if constexpr (std::same_as<T, Value>) {
        return ParseJson(AsChars(*file), true);
    } else {
        return FromJson<T>(AsChars(*file), true);
    }
}

}
