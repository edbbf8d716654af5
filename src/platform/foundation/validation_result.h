// The result of checking a request before it is sent or answered.
#pragma once
#include "platform/foundation/error_row.h"

namespace Kindrel {

struct ValidationResult {
    std::vector<Text> Messages;  // one for each broken rule
    std::vector<Text> Warnings;

    bool IsValid() const { return Messages.empty(); }
    ValidationResult& AddError(Text message) {
        Messages.push_back(std::move(message));
        return *this;
    }
    ValidationResult& AddError(const ErrorRow& error) { return AddError(error.Message); }
    // Warnings don't make the request invalid.
    ValidationResult& AddWarning(Text message) {
        Warnings.push_back(std::move(message));
        return *this;
    }

    // Adds the errors and warnings of another result. The prefix and a space are put before each error,
    // unless the prefix is absent.
    void Merge(const ValidationResult& other, const Text& prefix = {}) {
        for (auto& message : other.Messages) AddError(prefix == nullptr ? message : prefix + " " + message);
        Warnings.insert(Warnings.end(), other.Warnings.begin(), other.Warnings.end());
    }
    std::string ErrorsAsString() const {  // one line for each error
        std::string lines;
        for (auto& message : Messages) lines += message.Str() + '\n';
        return lines;
    }
};

}
