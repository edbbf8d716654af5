// A fuzzer for the binary format of records. It reads random data as a record, and writes again what it could
// read. The data may be refused, but nothing worse may happen.
//
//   build/check/wire-fuzz -max_total_time=600
#include "wire/serializers.h"

using namespace Kindrel;

// The first two bytes choose the record.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static Serializers serializers;
    static const auto types = RecordType::All();
    if (size < 2) return 0;
    auto& type = *types[(data[0] | data[1] << 8) % types.size()];
    try {
        serializers.Serialize(*serializers.Deserialize(ByteView(data + 2, size - 2), type));
    } catch (const Exception&) {
        // The data was refused.
    }
    return 0;
}
