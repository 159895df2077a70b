/*
 * Turns a caught error into text by throwing it again to learn its type. AggregateError is caught
 * before std::exception, its base, so that its inner errors are added in brackets, nested ones
 * too.
 */
#include "engine/core/Errors.h"

namespace Engine {

std::string DescribeError(const std::exception_ptr& error) {
    if (!error) return {};
    try {
        std::rethrow_exception(error);
    } catch (const AggregateError& aggregate) {
        std::string text = aggregate.what();
        for (const auto& inner : aggregate.Errors()) text += " (" + DescribeError(inner) + ")";
        return text;
    } catch (const std::exception& standard) {
        return standard.what();
    } catch (...) {
        return "unknown error";
    }
}

}
