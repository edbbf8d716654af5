// The game has two brands, one for North America and one for the rest of the
// world. This class decides which of them the device shows: by the currency of
// its store or, if that is unknown, by its region. The decision is saved.
#pragma once
#include "base/object.h"
#include "platform/foundation/api/layers.h"
#include "rules/play/api/enums/game.h"

namespace Harbix {

struct ClientBrandAssignmentEvent;

class BrandController {
public:
    using GameBrand = Lexaro::GameBrand;

    BrandController();

    // UNDEFINED until the store's currency is known. With forceIfUndefined, the region decides when the
    // store has failed, or five seconds after the first call.
    GameBrand GetBrand(bool forceIfUndefined = false);
    Text GetBrandName();  // "kestrow", "velmora", or "" if undefined

    void RecheckBrand();  // called when the store has new prices
    void Instrument();    // reports the last decision to analytics
    void ForceToggleBrand();

    static Text GetCountryCode(std::string_view locale);  // "en-GB" → "gb"; null if there is no region

private:
    void SaveBrand(GameBrand brand, bool wasForced);

    GameBrand _brand;
    std::optional<double> _startTime;  // of the first GetBrand
    Ref<ClientBrandAssignmentEvent> _event;
};

}
