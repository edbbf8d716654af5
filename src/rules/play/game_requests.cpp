#include "rules/play/api/records/game_requests.h"

#include "base/strings.h"
#include "platform/foundation/start_context.h"

namespace Lexaro {

void LexaroGameCreateRequest::SetOpponents(OpponentList opponents) {
    std::set<std::tuple<Text, Text, std::optional<int>>> known;
    std::erase_if(opponents, [&](auto& o) {
        if (!o || o->IsEmpty()) return true;
        const bool isNew =
            known.emplace(o->OpponentName, o->OpponentGameCenterPlayerName, o->OpponentUserId).second;
        return !isNew;
    });
    _opponents = std::move(opponents);
}

LexaroGameCreateOpponent& LexaroGameCreateRequest::Single() {
    if (_opponents.size() > 1) {
        std::vector<Text> found;
        for (auto& opponent : _opponents) {
            found.push_back(opponent->OpponentUserId ? Concat(*opponent->OpponentUserId) : "<null>");
        }
        throw InvalidOperation(
            "There is more than one opponent, but a single one was assumed. Found: " + Join(found, ","));
    }
    if (_opponents.empty()) _opponents.push_back(Make<LexaroGameCreateOpponent>());
    return *_opponents[0];
}

ValidationResult LexaroGameCreateRequest::IsValid() const {
    ValidationResult result;
    bool named = !OpponentName().Empty() || !OpponentGameCenterPlayerName().Empty() || OpponentUserId();
    if (!named && !IsRandom(StartContext) && !IsTournament(StartContext)) {
        result.AddError("OpponentName or OpponentUserId is required");
    }
    return result;
}

}
