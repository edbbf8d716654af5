#include "server/core/site.h"

#include <gtest/gtest.h>

#include "base/encoding.h"

using namespace Lexaro;

TEST(Site, HasAnAddressForPicturesOfAnyName) {
    Server::Site site;
    site.url = "http://127.0.0.1:80";
    for (const std::string name : {"mira", "night owl", "50% off", "Tom & Zoë?", "#1", "a/b"}) {
        const std::string address = site.PictureAddress(name).Str();

        // In an address, these characters would end the name of the file.
        EXPECT_EQ(address.find_first_of(" ?#"), std::string::npos) << address;
        EXPECT_EQ(UrlUnescape(address), "http://127.0.0.1:80/pictures/" + name + ".png");
    }
}
