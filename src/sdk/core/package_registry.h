// The packages of the SDK and the order in which they start: ascending by priority, of equal ones the last registered
// first. The program registers them one by one, then calls Initialize, both before the first scene.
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
    void (*AfterInit)() = nullptr;  // once all have had their Init
};

class PackageRegistry {
public:
    static void RegisterPackage(const VodivivOruPackage& package);  // one registered already stays as it is
    static void RegisterSilentPackages();  // those that only count as there
    // a package that fails is logged; the others start
    static void Initialize();

    static std::string GetPackages();  // {"core":"6.2.2","ads":"10.2.4"}
};

}
