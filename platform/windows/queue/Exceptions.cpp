/*
 * Passes the exception being handled to one registered function, at once or from deferred work;
 * what does not derive from std::exception is not caught here.
 */
#include "platform/windows/queue/Exceptions.h"

#include "platform/windows/queue/RunLater.h"

namespace windows {

namespace {

ExceptionTeller tellUser = nullptr;

}  // namespace

void SetExceptionTeller(ExceptionTeller teller) {
    tellUser = teller;
}

void TellException(const MSG& cause) {
    if (!tellUser) {
        throw;
    }
    try {
        throw;
    } catch (const std::exception& error) {
        tellUser(error, cause);
    }
}

void TellExceptionLater(const MSG& cause) {
    RunLater([thrown = std::current_exception(), cause] {
        try {
            // Thrown again because TellException needs an exception that is being handled.
            std::rethrow_exception(thrown);
        } catch (const std::exception&) {
            TellException(cause);
        }
    });
}

}  // namespace windows
