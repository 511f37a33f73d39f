#pragma once

#include "gui/library.h"
#include "platform/image/image.h"

#include <optional>
#include <variant>

namespace gui {

/// A picture file made ready for the graphics chip: decoded, or left as it is when the chip reads its format.
class Picture {
public:
    /// Nothing, with the cause in the log, when the file is refused. `file` must outlive the result. Any thread.
    static std::optional<Picture> decode(base::ByteView file);

    plat::Pixels pixels() const;

private:
    explicit Picture(std::variant<plat::Pixels, plat::Image> content) : m_content(std::move(content)) {}

    std::variant<plat::Pixels, plat::Image> m_content;
};

/// The same for the library, should it ever load a picture by itself.
class ImageCodec : public CEGUI::ImageCodec {
public:
    static constexpr char kIdentifier[] = "SILLYImageCodec";

    ImageCodec() : CEGUI::ImageCodec(kIdentifier) {}

    CEGUI::Texture* load(const CEGUI::RawDataContainer& file, CEGUI::Texture* texture) override;
};

} // namespace gui
