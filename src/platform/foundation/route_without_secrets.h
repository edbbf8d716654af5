// Makes a route fit for logs and reports by removing the secrets in it. With a recovery code, for example,
// anybody could open the account.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

inline Text RouteWithoutSecrets(std::string_view route) {
    for (std::string_view secret : {"player/secret/", "account-recovery-info/"}) {
        if (const size_t at = route.find(secret); at != route.npos) {
            return Concat(route.substr(0, at + secret.size()), "{}");
        }
    }
    return Text(route);
}

}
