#include "platform/foundation/api/endpoint.h"

#include "base/encoding.h"

namespace Kindrel {

// Puts the values in place of the {} in Path.
NetworkRequestConfig EndpointBase::Fill(std::initializer_list<std::string> values, Ref<Record> body) const {
    std::string route;
    auto value = values.begin();
    size_t from = 0;
    for (size_t gap = Path.find("{}", from); gap != Path.npos; gap = Path.find("{}", from)) {
        if (value == values.end()) throw InvalidArgument(Concat("A value is missing for ", Path));
        route += Path.substr(from, gap - from);
        route += UrlEscape(*value);
        ++value;
        from = gap + 2;
    }
    if (value != values.end()) throw InvalidArgument(Concat("There are too many values for ", Path));
    route += Path.substr(from);
    return {route, Method, std::move(body)};
}

}
