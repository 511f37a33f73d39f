#pragma once

#include "engine/base/geometry.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

/// A step of a cut-scene. By itself it only lets its time pass; without any, it ends in its first update.
class CMovieSecion {
public:
    explicit CMovieSecion(int milliseconds = 0) : m_total(milliseconds) {}
    virtual ~CMovieSecion() = default;

    virtual void Start();
    virtual void End();
    virtual void Update(int delta);
    virtual void OnMouseButtonDown() {}
    bool IsFinished() const { return m_finished; }

protected:
    /// 0 to 1, while it runs.
    float progress() const { return m_total > 0 ? static_cast<float>(m_elapsed) / m_total : 1; }

private:
    int64_t m_elapsed = 0;
    int m_total;
    bool m_finished = true;
};

/// Does one thing as it starts.
class CActionSection : public CMovieSecion {
public:
    explicit CActionSection(std::function<void()> action, int milliseconds = 0)
        : CMovieSecion(milliseconds), m_action(std::move(action))
    {
    }
    void Start() override;

private:
    std::function<void()> m_action;
};

/// Back to the game's map.
class CReTurnSection : public CActionSection {
public:
    CReTurnSection();
};

/// Brings the black bars in.
class CStartSetion : public CMovieSecion {
public:
    CStartSetion();
    void Start() override;
    void Update(int delta) override;
    void End() override;
};

/// Takes them out again.
class CEndSetion : public CMovieSecion {
public:
    CEndSetion();
    void Start() override;
    void Update(int delta) override;
    void End() override;
};

/// Glides the middle of the view to a cell.
class CMoveCamSection : public CMovieSecion {
public:
    CMoveCamSection(Lorivane::CPOINT cell, int milliseconds);
    void Start() override;
    void Update(int delta) override;

private:
    // In pixels.
    Lorivane::CPOINT m_from;
    Lorivane::CPOINT m_to;
};

/// A speech, page by page. The first page is the speaker's, all further ones are the player's.
class CNpcSpeakWndSection : public CMovieSecion {
public:
    CNpcSpeakWndSection(int head, std::wstring name, std::vector<std::wstring> pages)
        : m_head(head), m_name(std::move(name)), m_pages(std::move(pages))
    {
    }
    void Start() override;
    void Update(int delta) override;
    void OnMouseButtonDown() override;

private:
    void turnPage();

    int m_head;
    std::wstring m_name;
    std::vector<std::wstring> m_pages;
    size_t m_nextPage = 0;
};
