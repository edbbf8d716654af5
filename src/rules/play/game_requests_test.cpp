/*
 * Checks how a create request combines the two ways of naming opponents, singly or as a list, and
 * when it counts as valid.
 */
#include "rules/play/api/records/game_requests.h"

#include <gtest/gtest.h>

using namespace Lexaro;

static Ref<LexaroGameCreateOpponent> Opponent(Text name, std::optional<int> userId = {}) {
    auto opponent = Make<LexaroGameCreateOpponent>();
    opponent->OpponentName = std::move(name);
    opponent->OpponentUserId = userId;
    return opponent;
}

TEST(LexaroGameCreateRequest, HasEachOpponentOnce) {
    LexaroGameCreateRequest request;
    request.SetOpponentUserId(7);
    EXPECT_EQ(request.Opponents().size(), 1u);
    // The record contains the opponent both as OpponentUserId and in Opponents.
    auto copy = DeepCopy(static_cast<const Record&>(request)).As<LexaroGameCreateRequest>();
    EXPECT_EQ(copy->Opponents().size(), 1u);
    EXPECT_EQ(copy->OpponentUserId(), 7);

    auto a = Opponent("a", 7);
    auto b = Opponent("b");
    // Six entries shrink to two: the null and the nameless one go, the second "a" with id 7 equals
    // the first by value, and the last is the same object again.
    request.SetOpponents({nullptr, a, Opponent(nullptr), Opponent("a", 7), b, a});
    EXPECT_EQ(request.Opponents(), (LexaroGameCreateRequest::OpponentList{a, b}));
    // Two opponents leave no single name to report, so the getter gives null where the setter
    // throws.
    EXPECT_EQ(request.OpponentName(), nullptr);
    try {
        request.SetOpponentName("c");
        FAIL();
    } catch (const InvalidOperation& e) {
        EXPECT_EQ(
            e.Message(), "There is more than one opponent, but a single one was assumed. Found: 7,<null>");
    }
}

TEST(LexaroGameCreateRequest, NeedsAnOpponentUnlessTheServerFindsOne) {
    LexaroGameCreateRequest request;
    EXPECT_FALSE(request.IsValid().IsValid());

    request.StartContext = StartContext::Random;
    EXPECT_TRUE(request.IsValid().IsValid());

    // With the start context cleared again, only the name can make the request valid.
    request.StartContext = {};
    request.SetOpponentName("a");
    EXPECT_TRUE(request.IsValid().IsValid());
}
