// Something small from any server, into memory.
//
//   auto content = std::make_shared<RawContent>();
//   co_await DownloadRawContent(url, content);
#pragma once
#include "platform/network/raw_download.h"

namespace Kindrel {

struct RawContent {
    Bytes Data;
    Text Hash;  // as the server names this version of it; absent when it doesn't
    Ref<Error> Failure;
};
Routine DownloadRawContent(std::string url, std::shared_ptr<RawContent> content);

}
