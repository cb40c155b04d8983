#pragma once

#include <string>
#include <vector>

#include "tools/stylegen/Document.h"
#include "tools/stylegen/Painters.h"

namespace stylegen {

/// One picture of a style, and what the document says of it.
struct Skin {
    struct Size {
        int width;
        int height;
    };
    struct Margins {
        int left = 0;
        int top = 0;
        int right = 0;
        int bottom = 0;
    };
    enum class Kind {
        Renderer,     ///< stretched between its corners; the states lie one under the other
        Strip,        ///< the states lie side by side
        Rows,         ///< a strip of one image, with the other states under it
        CaptionSign,  ///< as rows; all five of a size share one key
    };

    Kind kind;
    std::string path;
    std::string name;
    Size size;  ///< of one state
    Margins corners;
    std::vector<Painter> states;

    Canvas Paint(int scale) const;
    void Describe(Document& style) const;
};

/// All pictures of a style. They paint with `painters`, which must outlive them.
std::vector<Skin> SkinsOf(const Palette& palette, const Painters& painters);

}  // namespace stylegen
