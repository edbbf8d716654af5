// For tests: makes records full of random values, which are the same in each run.
// `Values::RandomValue<T>(random)` returns one value.
#pragma once
#include <random>

#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

template <class Values>
class Filler {
public:
    Ref<Record> Make(const RecordType& type, int depth = 0) {
        auto record = type.New();
        // Computed fields depend on each other, such as the bits of a board and the bytes for the bits that
        // are set. Records with such fields stay empty.
        if (std::ranges::any_of(type.Fields(), [](auto* field) { return field->offset < 0; })) return record;
        for (auto* field : type.Fields()) {
            if (!field->number) continue;  // the field isn't in messages
            field->Change(*record, [&](void* value) { Fill(*field->type, value, depth); });
        }
        return record;
    }

    uint64_t Next(uint64_t end) { return _random() % end; }

private:
    static constexpr int MaxDepth = 3;  // of records within records

    void Fill(const ValueType& type, void* value, int depth) {
        switch (type.kind) {
            case Kind::Enum: return Fill(*type.element, value, depth);
            case Kind::Record: {
                if (depth == MaxDepth) return;
                auto& types = PossibleTypes(*type.record);
                if (!types.empty()) type.Set(value, Make(*types[Next(types.size())], depth + 1));
                return;
            }
            case Kind::Optional:
            case Kind::List:
            case Kind::Set:
            case Kind::Map:
                if (depth == MaxDepth) return;
                type.clear(value);
                for (uint64_t n = Next(3); n > 0; --n) {
                    type.add(value, [&](void* key, void* element) {
                        if (key) Fill(*type.key, key, depth);
                        Fill(*type.element, element, depth);
                    });
                }
                return;
            default:
                WithHeldType(type.kind, [&]<class T>(std::type_identity<T>) {
                    *static_cast<T*>(value) = Values::template RandomValue<T>(_random);
                });
        }
    }

    // The types of records that a field of the declared type can hold.
    const std::vector<const RecordType*>& PossibleTypes(const RecordType& declared) {
        auto [at, isNew] = _possibleTypes.try_emplace(&declared);
        if (isNew) {
            at->second = RecordType::All();
            std::erase_if(at->second, [&](auto* type) {
                return type->IsAbstract() || !type->DerivesFrom(declared) ||
                    &type->Root() != &declared.Root();
            });
        }
        return at->second;
    }

    std::mt19937_64 _random;
    std::unordered_map<const RecordType*, std::vector<const RecordType*>> _possibleTypes;
};

}
