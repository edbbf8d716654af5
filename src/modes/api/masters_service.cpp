#include "modes/api/masters_service.h"

#include "base/unicode.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro {

bool IsLexaroMastersCurrency(const Text& commodityKey) {
    constexpr auto prefix = CommodityKeys::LexaroMastersCurrency;
    return EqualIgnoreCase(commodityKey.View().substr(0, prefix.size()), prefix);
}

}
