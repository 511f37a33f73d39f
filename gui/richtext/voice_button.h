#pragma once

#include "gui/richtext/component.h"

#include <array>

namespace gui {

/// A recorded message: a pill that grows with its length, with three bars that move while it plays.
/// It is invisible when the skin lacks one of its pictures.
class RichEditboxVoiceButtonComponent : public RichEditboxComponent {
public:
    RichEditboxVoiceButtonComponent(const String& url, int seconds, const String& text, int channel, int64_t sendId);

    const String& getUrl() const { return m_url; }
    int getChannel() const { return m_channel; }
    int64_t getSendId() const { return m_sendId; }
    void startAni() { m_isPlaying = true; }
    void stopAni() { m_isPlaying = false; }
    void setGreenImage();

    Sizef getPixelSize() const override;
    void draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
              const Rectf* clip) const override;
    bool updata(float seconds) override;
    void writeMarkup(std::wstring& out) const override;
    void onMouseButtonUp(MouseEventArgs& e) override;
    bool isLink() const override { return true; }

private:
    static constexpr int kBars = 3;
    using Images = std::array<const CEGUI::Image*, 3>;

    void findImages(const String& pillName);
    float widthOfPillPart(size_t index) const;

    String m_url;
    int m_seconds;
    String m_text;
    int m_channel;
    int64_t m_sendId;

    Images m_pill{}; ///< left, middle, right
    Images m_bars{};
    int m_shownBars = kBars;
    float m_waveTime = 0;
    bool m_isPlaying = false;
    bool m_hasNewLook = false;
};

} // namespace gui
