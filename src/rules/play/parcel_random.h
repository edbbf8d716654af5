// The random numbers of a game. Each draw is counted in the game's header, so that another generator can
// continue at the same point. That way client and server draw the same numbers.
#pragma once
#include "platform/foundation/random.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

class DataParcelStateRandomDecorator final : public IRandom {
public:
    DataParcelStateRandomDecorator(Ref<IRandom> decorated, Ref<GameHeaderDataParcel> header)
        : _decorated(std::move(decorated)), _header(std::move(header)) {}
    // Makes a generator that continues at the point given by the header. Throws if the header's seed is 0.
    static Ref<DataParcelStateRandomDecorator> DefaultFromParcel(const Ref<GameHeaderDataParcel>& header) {
        auto random = ThreadSafeRandom::PseudoProject(header->RandomSeed, header->RandomState);
        return Make<DataParcelStateRandomDecorator>(Make<PseudoRandom>(random), header);
    }

    double NextDouble() override { return CountDraw().NextDouble(); }
    int Next() override { return CountDraw().Next(); }
    int Next(int max) override { return CountDraw().Next(max); }
    int Next(int min, int max) override { return CountDraw().Next(min, max); }
    void NextBytes(std::span<uint8_t> buffer) override { CountDraw().NextBytes(buffer); }

private:
    IRandom& CountDraw() {
        ++_header->RandomState;
        return *_decorated;
    }
    Ref<IRandom> _decorated;
    Ref<GameHeaderDataParcel> _header;
};

}
