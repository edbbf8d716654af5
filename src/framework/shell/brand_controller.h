// The game has two brands, one for North America and one for the rest. Which one a device shows is decided once, by the
// currency of its store or, failing that, by its region.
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

    // UNDEFINED while the store has not spoken. Forced, it waits only five seconds for that, from the first question on.
    GameBrand GetBrand(bool forceIfUndefined = false);
    Text GetBrandName();  // "kestrow", "velmora", ""

    void RecheckBrand();  // the store has new prices
    void Instrument();  // reports the last decision
    void ForceToggleBrand();

    static Text GetCountryCode(std::string_view locale);  // "en-GB" → "gb"; none without a region

private:
    GameBrand CheckISO();
    void SaveBrand(GameBrand brand, bool wasForced);

    GameBrand _brand;
    std::optional<double> _startTime;
    Text _iso;
    Ref<ClientBrandAssignmentEvent> _event;
};

}
