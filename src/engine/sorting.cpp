/*
 * Looks up sorting layers by name or by their index in Names: an unknown name throws, while an id
 * out of range gives a default Text.
 */
#include "engine/sorting.h"

namespace Engine {

int SortingLayers::IdOf(std::string_view name) {
    auto at = std::ranges::find(Names, name);
    if (at == Names.end()) throw InvalidArgument(Concat("No sorting layer \"", name, "\": ", Names[0], ", ", Names[1], ", ", Names[2], ", ", Names[3], " or ", Names[4]));
    return int(at - Names.begin());
}

Text SortingLayers::NameOf(int id) { return id >= 0 && id < int(Names.size()) ? Text(Names[size_t(id)]) : Text(); }

}
