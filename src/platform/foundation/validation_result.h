// What a request has to say about itself before it is worth sending or answering.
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
    ValidationResult& AddWarning(Text message) {  // which changes nothing else
        Warnings.push_back(std::move(message));
        return *this;
    }

    // The other's errors, each with the prefix and a blank before it unless that is absent, and its warnings.
    void Merge(const ValidationResult& other, const Text& prefix = {}) {
        for (auto& message : other.Messages) AddError(prefix == nullptr ? message : prefix + " " + message);
        Warnings.insert(Warnings.end(), other.Warnings.begin(), other.Warnings.end());
    }
    std::string ErrorsAsString() const {  // a line each
        std::string lines;
        for (auto& message : Messages) lines += message.Str() + '\n';
        return lines;
    }
};

}
