#pragma once

#include <string>
#include <vector>

#include "engine/core/Errors.h"

namespace Halvex {

enum class ValidationResult { Passed = 1, Warning, Error, FatalError };

// What a part of the program found when it looked at its own configuration.
struct ValidationMessage {
    ValidationResult result = ValidationResult::Passed;
    std::string text;
};

class ValidationContext {
public:
    const std::vector<ValidationMessage>& Messages() const { return messages; }
    // How bad the worst of all messages is.
    ValidationResult Result() const { return result; }
    void AddMessage(ValidationMessage message);
    void PrintToEngineLog() const;

private:
    std::vector<ValidationMessage> messages;
    ValidationResult result = ValidationResult::Passed;
};

class IValidatable : public Engine::Interface {
public:
    virtual void Validate(ValidationContext& context) = 0;
};

struct ValidationException : Engine::Error {
    ValidationException() : Error("The configuration has a fatal fault.") {}
};

}
