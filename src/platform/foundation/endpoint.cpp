#include "platform/foundation/api/endpoint.h"

#include "base/encoding.h"

namespace Kindrel {

// Puts the values in place of the {} in Path.
NetworkRequestConfig EndpointBase::Fill(std::initializer_list<std::string> values, Ref<Record> body) const {
    static constexpr std::string_view placeholder = "{}";
    std::string route;
    auto value = values.begin();
    size_t from = 0;
    for (size_t at = Path.find(placeholder); at != Path.npos; at = Path.find(placeholder, from)) {
        if (value == values.end()) throw InvalidArgument(Concat("A value is missing for ", Path));
        route += Path.substr(from, at - from);
        route += UrlEscape(*value);
        ++value;
        from = at + placeholder.size();
    }
    if (value != values.end()) throw InvalidArgument(Concat("There are too many values for ", Path));
    route += Path.substr(from);
    return {route, Method, std::move(body)};
}

}
