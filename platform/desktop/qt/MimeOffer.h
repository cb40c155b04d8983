#pragma once

#include <QMimeData>
#include <memory>

#include "platform/desktop/Transfer.h"

namespace desktop {

class MimeOffer : public Offer {
public:
    explicit MimeOffer(const QMimeData* data) : data_(data) {}

    std::vector<std::string> Types() const override;
    std::vector<std::byte> Read(std::string_view type) const override;

private:
    const QMimeData* data_;
};

/// Reads a part of the offer only when it is asked for.
std::unique_ptr<QMimeData> ToMimeData(std::unique_ptr<Offer> offer);

}  // namespace desktop
