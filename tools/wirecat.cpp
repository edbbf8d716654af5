// wirecat RECORD [FILE]
//
// Prints a binary message as JSON. RECORD is the name of its record. With Response:RECORD, the message is an
// answer of the server, and its data is printed, too. Without FILE, the message is read from the standard
// input.
#include <iostream>

#include "base/json.h"
#include "base/strings.h"
#include "platform/foundation/api/records/response.h"
#include "wire/message_reader.h"
#include "wire/serializers.h"

using namespace Kindrel;

namespace {

constexpr std::string_view answer = "Response:";

void Print(ByteView message, std::string_view name) {
    auto* type = RecordType::Named(name);
    if (!type) {
        throw InvalidArgument(Concat("There is no record called ", name,
            ". If there are several, add the namespace: Lexaro::CommodityDto"));
    }
    std::cout << ToJson(*Serializers().Deserialize(message, *type), true) << "\n";
}

}

int main(int count, char** arguments) try {
    if (count < 2 || count > 3) throw InvalidArgument("Usage: wirecat RECORD [FILE]");
    std::ifstream file;
    if (count == 3) file.open(arguments[2], std::ios::binary);
    if (!file) throw IoError(Concat("Cannot read ", arguments[2]));
    std::istream& in = count == 3 ? file : std::cin;
    std::string message(std::istreambuf_iterator<char>(in), {});

    std::string_view name = arguments[1];
    if (!name.starts_with(answer)) {
        Print(message, name);
        return 0;
    }
    Print(message, "Kindrel::Response");
    std::vector<Bytes> data;
    MessageReader(message).Read(101, valueType<std::vector<Bytes>>, &data);
    for (auto& element : data) Print(element, name.substr(answer.size()));
} catch (const std::exception& e) {
    std::cerr << e.what() << "\n";
    return 1;
}
