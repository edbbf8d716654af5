// The packages of the SDK. They start in ascending order of their priorities. Of those with equal
// priority, the one that was registered last starts first. The program registers all packages and then
// calls Initialize, before the first scene.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

inline constexpr const char* CoreVersion = "6.2.2";

struct VodivivOruPackage {
    int Priority;
    const char* ShortName;
    const char* Version;
    void (*Init)() = nullptr;
    void (*AfterInit)() = nullptr;  // called after Init of all packages
};

class PackageRegistry {
public:
    static void RegisterPackage(const VodivivOruPackage& package);  // ignored if it is registered already
    static void RegisterSilentPackages();  // packages without code here, which are only listed in reports
    // If a package fails, this is logged, and the others still start.
    static void Initialize();

    static std::string GetPackages();  // {"core":"6.2.2","ads":"10.2.4"}
};

}
