// Downloads something small from any server into memory.
//
//   auto content = std::make_shared<RawContent>();
//   co_await DownloadRawContent(url, content);
#pragma once
#include "platform/network/raw_download.h"

namespace Kindrel {

struct RawContent {
    Bytes Data;
    Text Hash;  // the server's ETag, which names this version of the content; null if there is none
    Ref<Error> Failure;
};
Routine DownloadRawContent(std::string url, std::shared_ptr<RawContent> content);

}
