// texts OUT FILE.json...: joins what the rooms say in one language into one table of keys and texts.
#include <iostream>

#include "base/files.h"
#include "base/json.h"

using namespace Base;

int main(int count, char** arguments) try {
    if (count < 3) throw InvalidArgument("call it with OUT FILE.json...");
    Value::Map joined;
    OrderedMap<Text, Text> owners;
    for (Text file : std::span(arguments + 2, size_t(count) - 2)) {
        try {
            auto bytes = ReadFile(file.Str());
            if (!bytes) throw IoError();
            auto texts = ParseJson(AsChars(*bytes), true);
            for (auto& [key, text] : texts.As<Value::Map>()) {
                if (!text.Is<Text>()) throw FormatError(Concat(key, " is no text"));
                if (!owners.TryAdd(key, file)) throw FormatError(Concat(key, " stands in ", owners.At(key), ", too"));
                joined.Add(key, text);
            }
        } catch (const Exception& e) {
            throw FormatError(Concat(file, ": ", e.what()));
        }
    }
    if (!WriteFile(arguments[1], ToJson(Value(std::move(joined)), true))) throw IoError(Concat("Can't write ", arguments[1]));
} catch (const std::exception& e) {
    std::cerr << e.what() << "\n";
    return 1;
}
