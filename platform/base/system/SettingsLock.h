#pragma once

#include <memory>

/// For who reads settings, decides, and then writes them: while the answer lives, other programs that ask for it wait.
/// It may be asked for again meanwhile, on the same thread. Who waits for long goes on without it.
std::shared_ptr<const void> LockSettings();
