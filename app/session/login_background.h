#pragma once

namespace Lorivane {
class IEffect;
}

namespace app {

/// The picture and the effect behind the login screens, held for as long as this lives.
class LoginBackground {
public:
    LoginBackground();
    LoginBackground(const LoginBackground&) = delete;
    ~LoginBackground();

    void draw();

private:
    int m_picture;                         ///< 0 while it can't be loaded
    Lorivane::IEffect* m_effect = nullptr; ///< the engine's
    unsigned m_frames = 0;
};

} // namespace app
