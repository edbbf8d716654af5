#include <gtest/gtest.h>

#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/sign_in.h"

using namespace Kindrel;

TEST(Endpoint, FillsInItsPathParameters) {
    constexpr Endpoint<> define{Api::Get, "definitions/{}/{}"};
    constexpr Endpoint<UserLoginRequest> signIn{Api::Post, "users/{}/signin"};
    EXPECT_EQ(define("es", "niño,a/b").Endpoint, "definitions/es/ni%C3%B1o%2Ca%2Fb");
    auto body = Make<UserLoginRequest>();
    auto request = signIn(body, 7).With("again", "true").At(NetworkRequestPriority::Alone);
    EXPECT_EQ(request.Endpoint, "users/7/signin");
    EXPECT_EQ(request.HttpMethod, HttpMethod::Post);
    EXPECT_EQ(request.Request, body);
    EXPECT_EQ(request.Params.Get("again"), "true");
    EXPECT_EQ(request.Priority, NetworkRequestPriority::Alone);
    EXPECT_THROW(define("es"), InvalidArgument);
    EXPECT_THROW(define("es", "a", 1), InvalidArgument);
}
