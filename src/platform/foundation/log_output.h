// Where the program itself writes its log: to stderr and, once a folder is named, to a file there. When the file grows
// beyond 2 MB it becomes log.1.txt, that one log.2.txt, and the oldest goes.
#pragma once
#include "platform/foundation/log.h"

namespace Kindrel::LogOutput {

// At the program's start: from now on failures that no caller can catch are logged, too.
void Open(const std::filesystem::path& folder, uintmax_t bytesPerFile = 2'000'000);
void Close();

void Write(const LogEntry& entry);
inline std::atomic<bool> tellsStack = false;  // with each entry the functions that led to it
int ErrorCount();  // since the program began
void ReportToLog(std::string_view where, const std::exception_ptr& failure);  // a MainThread::Reporter

// The text without what must never be written down: values of tokens, secrets and passwords, and e-mail addresses.
std::string Redacted(std::string_view text);
bool IsSecretName(std::string_view name);

}
