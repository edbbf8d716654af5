/*
 * Cleans the opponent list of a create request, hands out its one entry when a caller assumes a
 * single opponent, and checks that the request names somebody to play against.
 */
#include "rules/play/api/records/game_requests.h"

#include "base/strings.h"
#include "platform/foundation/start_context.h"

namespace Lexaro {

void LexaroGameCreateRequest::SetOpponents(OpponentList opponents) {
    std::set<std::tuple<Text, Text, std::optional<int>>> knownOpponents;
    // Entries are equal only if both names and the user id match, so "a" with id 7 and "a" without
    // an id both stay. The insert fails for a key seen before, which removes the repeated entry.
    std::erase_if(opponents, [&](auto& opponent) {
        if (!opponent || opponent->IsEmpty()) return true;
        const bool isNew = knownOpponents
                               .emplace(opponent->OpponentName, opponent->OpponentGameCenterPlayerName,
                                   opponent->OpponentUserId)
                               .second;
        return !isNew;
    });
    _opponents = std::move(opponents);
}

LexaroGameCreateOpponent& LexaroGameCreateRequest::GetOrAddSingle() {
    if (_opponents.size() > 1) {
        std::vector<Text> userIds;
        for (auto& opponent : _opponents) {
            userIds.push_back(opponent->OpponentUserId ? Concat(*opponent->OpponentUserId) : "<null>");
        }
        throw InvalidOperation(
            "There is more than one opponent, but a single one was assumed. Found: " + Join(userIds, ","));
    }
    // A blank entry gives the returned reference a target that the caller can fill in.
    if (_opponents.empty()) _opponents.push_back(Make<LexaroGameCreateOpponent>());
    return *_opponents[0];
}

ValidationResult LexaroGameCreateRequest::IsValid() const {
    ValidationResult result;
    bool hasOpponent = !OpponentName().Empty() || !OpponentGameCenterPlayerName().Empty() || OpponentUserId();
    if (!hasOpponent && !IsRandom(StartContext) && !IsTournament(StartContext)) {
        result.AddError("OpponentName or OpponentUserId is required");
    }
    return result;
}

}
