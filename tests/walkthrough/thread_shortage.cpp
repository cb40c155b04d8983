// Preloaded into a program: while the file that NO_THREADS names is there, the system has no thread left for it.

#include <dlfcn.h>
#include <pthread.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

extern "C" int pthread_create(pthread_t* thread, const pthread_attr_t* attributes, void* (*run)(void*),
                              void* argument) {
    static const auto create = reinterpret_cast<decltype(&pthread_create)>(dlsym(RTLD_NEXT, "pthread_create"));
    const char* const sign = std::getenv("NO_THREADS");
    return sign != nullptr && access(sign, F_OK) == 0 ? EAGAIN : create(thread, attributes, run, argument);
}
