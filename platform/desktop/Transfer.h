#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace desktop {

/// The same thing in one of several formats, named by MIME type. Text ("text/plain") is UTF-8.
struct TransferPart {
    std::string type;
    std::vector<std::byte> bytes;
};
using Transfer = std::vector<TransferPart>;

/// What is offered, by this program or another. Reading fetches the data from there.
class Offer {
public:
    virtual ~Offer() = default;
    virtual std::vector<std::string> Types() const = 0;
    virtual std::vector<std::byte> Read(std::string_view type) const = 0;
};

/// Offers what is there already.
class ReadyOffer : public Offer {
public:
    explicit ReadyOffer(Transfer contents) : contents_(std::move(contents)) {}

    std::vector<std::string> Types() const override {
        std::vector<std::string> types;
        std::ranges::transform(contents_, std::back_inserter(types), &TransferPart::type);
        return types;
    }
    std::vector<std::byte> Read(std::string_view type) const override {
        const auto found = std::ranges::find(contents_, type, &TransferPart::type);
        return found != contents_.end() ? found->bytes : std::vector<std::byte>();
    }

private:
    Transfer contents_;
};

}  // namespace desktop
