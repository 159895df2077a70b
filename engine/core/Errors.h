#pragma once

#include <exception>
#include <stdexcept>
#include <string>
#include <vector>

// The kinds of errors that misuse and broken input raise. Callers tell them apart by type and show their text as it is.
namespace Engine {

class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
    // The text, ready to be joined or compared.
    std::string Message() const { return what(); }
};

struct InvalidOperationError : Error {
    using Error::Error;
};
struct ObjectDisposedError : InvalidOperationError {
    using InvalidOperationError::InvalidOperationError;
};
struct InvalidCastError : Error {
    using Error::Error;
};
struct InvalidDataError : Error {
    using Error::Error;
};
struct NotSupportedError : Error {
    using Error::Error;
};
struct NotImplementedError : Error {
    using Error::Error;
};
struct IndexOutOfRangeError : Error {
    using Error::Error;
};
struct KeyNotFoundError : Error {
    using Error::Error;
};
struct NullReferenceError : Error {
    using Error::Error;
};
struct FormatError : Error {
    using Error::Error;
};
struct CancelledError : Error {
    using Error::Error;
};

// A wrong argument. `Name` is the parameter it was given for.
class ArgumentError : public Error {
public:
    explicit ArgumentError(const std::string& message, std::string name = {}) : Error(message), name(std::move(name)) {}
    const std::string& Name() const { return name; }

private:
    std::string name;
};

struct ArgumentNullError : ArgumentError {
    explicit ArgumentNullError(std::string name) : ArgumentError("Value cannot be null.", std::move(name)) {}
    ArgumentNullError(const std::string& message, std::string name) : ArgumentError(message, std::move(name)) {}
};

struct ArgumentOutOfRangeError : ArgumentError {
    explicit ArgumentOutOfRangeError(std::string name)
        : ArgumentError("Specified argument was out of the range of valid values.", std::move(name)) {}
    ArgumentOutOfRangeError(const std::string& message, std::string name) : ArgumentError(message, std::move(name)) {}
};

struct DuplicateKeyError : ArgumentError {
    using ArgumentError::ArgumentError;
};

// Something outside the program failed: a file, a disk, a connection.
class InputOutputError : public Error {
public:
    explicit InputOutputError(const std::string& message, bool diskFull = false) : Error(message), diskFull(diskFull) {}
    bool IsDiskFull() const { return diskFull; }

private:
    bool diskFull;
};

struct EndOfStreamError : InputOutputError {
    using InputOutputError::InputOutputError;
};
struct FileNotFoundError : InputOutputError {
    using InputOutputError::InputOutputError;
};

// Several errors that happened side by side.
class AggregateError : public Error {
public:
    explicit AggregateError(
        std::vector<std::exception_ptr> errors, const std::string& message = "One or more errors occurred.")
        : Error(message), errors(std::move(errors)) {}
    const std::vector<std::exception_ptr>& Errors() const { return errors; }

private:
    std::vector<std::exception_ptr> errors;
};

// The text of any caught error, for log lines.
std::string DescribeError(const std::exception_ptr& error);

}
