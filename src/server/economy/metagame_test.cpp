/*
 * Posts requests to a test server to equip a tile on unsuitable parents, and expects each to fail
 * validation.
 */
#include <gtest/gtest.h>

#include "metagame/api/records/progress_routes.h"
#include "platform/foundation/errors.h"
#include "server/core/testing.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

TEST(ServerMetagame, EquippingAnObjectOnAnInvalidParentFails) {
    TestServer server;
    const Player player(server);
    EquipMetagameObjectRequest request;
    request.Key = "Tile.Global";
    for (auto* parent : {"Lock.Meta", "Tile.Global", "Board.Nowhere", ""}) {
        request.ParentKey = parent;
        for (bool unequip : {false, true}) {
            request.Unequip = unequip;
            const auto error = player.Failure(
                HttpMethod::Post, std::string(Api::EquipMetagameObject.Path), Server::Pack(request));
            // Prints the parent if the check fails, because the loops send eight requests through
            // this one line.
            EXPECT_TRUE(Errors::General::ParameterValidationFailed.Is(error)) << parent;
        }
    }
}
