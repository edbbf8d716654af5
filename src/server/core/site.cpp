/*
 * Turns a picture's name into its escaped address under the server's url.
 */
#include "server/core/site.h"

#include "base/encoding.h"

namespace Lexaro::Server {

Text Site::PictureAddress(const Text& name) const {
    return Concat(url, "/pictures/", UrlEscape(name), ".png");
}

}
