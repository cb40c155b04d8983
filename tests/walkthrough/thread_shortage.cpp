// Preloaded into a program: while the file that NO_THREADS names is there, the system has no thread left for it, and
// while that of IDLE_THREADS is there, new threads don't begin.

#include <dlfcn.h>
#include <pthread.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <memory>

namespace {

struct Work {
    void* (*run)(void*);
    void* argument;
};

bool IsThere(const char* variable) {
    const char* const sign = std::getenv(variable);
    return sign != nullptr && access(sign, F_OK) == 0;
}

void* RunWhenFree(void* argument) {
    const std::unique_ptr<Work> work(static_cast<Work*>(argument));
    while (IsThere("IDLE_THREADS")) {
        usleep(1000);
    }
    return work->run(work->argument);
}

}  // namespace

extern "C" int pthread_create(pthread_t* thread, const pthread_attr_t* attributes, void* (*run)(void*),
                              void* argument) {
    static const auto create = reinterpret_cast<decltype(&pthread_create)>(dlsym(RTLD_NEXT, "pthread_create"));
    if (IsThere("NO_THREADS")) {
        return EAGAIN;
    }
    auto work = std::make_unique<Work>(Work{run, argument});
    const int error = create(thread, attributes, RunWhenFree, work.get());
    if (error == 0) {
        static_cast<void>(work.release());
    }
    return error;
}
