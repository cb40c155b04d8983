#pragma once

#include <memory>

namespace inspect {

/// Answers questions about this program's windows from outside, while it runs (tools/windowview asks them). Only when
/// the environment variable ZEDADUVO_INSPECT names a socket to make, and only for programs of the same user.
class InspectionPort {
public:
    /// Null when nobody asked for it. To be kept while the message loop runs.
    static std::unique_ptr<InspectionPort> OpenIfAsked();
    ~InspectionPort();

private:
    InspectionPort();

    struct Listener;
    std::unique_ptr<Listener> listener_;
};

}  // namespace inspect
