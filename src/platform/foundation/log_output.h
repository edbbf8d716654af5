// Writes the log to stderr and, after Open, to log.txt in a folder. When this file is full, it becomes
// log.1.txt, the previous log.1.txt becomes log.2.txt, and the previous log.2.txt is deleted.
#pragma once
#include "platform/foundation/log.h"

namespace Kindrel::LogOutput {

// Called at the program's start. Exceptions that no caller can catch are logged from now on, too.
void Open(const std::filesystem::path& folder, uintmax_t bytesPerFile = 2'000'000);
void Close();

void Write(const LogEntry& entry);
// Only writes to the file, because nobody needs this line on stderr.
void NoteStart(std::string_view commit);
inline std::atomic<bool> logsCallStack = false;  // adds the call stack to each entry
int ErrorCount();                             // errors logged since the program's start
void ReportToLog(std::string_view where, const std::exception_ptr& failure);  // a MainThread::Reporter

// Returns the text with *** in place of e-mail addresses, tokens, secrets and passwords.
std::string Redacted(std::string_view text);
bool IsSecretName(std::string_view name);  // whether values of this name are masked

}
