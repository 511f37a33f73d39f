#pragma once

#include "base/log_once.h"
#include "base/type_name.h"
#include "platform/gl/gl_state.h"

#include <algorithm>
#include <bit>
#include <climits>
#include <functional>
#include <vector>

namespace plat {

/// Where something is drawn, in any flat coordinates; nowhere at first.
class DrawBox {
public:
    static constexpr DrawBox everywhere() { return {INT_MIN, INT_MIN, INT_MAX, INT_MAX}; }

    /// What leaves the plane may appear anywhere.
    static DrawBox around(const auto& vertices)
    {
        DrawBox box;
        for (const Vertex& vertex : vertices) {
            if (vertex.z != 0)
                return everywhere();
            box.add(vertex.x, vertex.y);
        }
        return box;
    }

    constexpr DrawBox() = default;
    DrawBox(float left, float top, float right, float bottom)
        : DrawBox(ordered(left), ordered(top), ordered(right), ordered(bottom))
    {
    }

    void add(float x, float y) { add(DrawBox(x, y, x, y)); }
    void add(const DrawBox& other)
    {
        m_left = std::min(m_left, other.m_left);
        m_top = std::min(m_top, other.m_top);
        m_right = std::max(m_right, other.m_right);
        m_bottom = std::max(m_bottom, other.m_bottom);
    }

    bool touches(const DrawBox& other) const
    {
        return m_left <= other.m_right && other.m_left <= m_right && m_top <= other.m_bottom && other.m_top <= m_bottom;
    }
    bool contains(const DrawBox& other) const
    {
        return m_left <= other.m_left && other.m_right <= m_right && m_top <= other.m_top && other.m_bottom <= m_bottom;
    }

private:
    constexpr DrawBox(int left, int top, int right, int bottom)
        : m_left(left), m_top(top), m_right(right), m_bottom(bottom)
    {
    }

    /// A number that compares like the float: old phones compare floats slowly.
    static int ordered(float value)
    {
        const int bits = std::bit_cast<int>(value);
        return bits ^ (bits >> 31 & INT_MAX);
    }

    int m_left = INT_MAX, m_top = INT_MAX, m_right = INT_MIN, m_bottom = INT_MIN;
};

/// Gathers what is drawn, and hands it to the driver at once and in few runs, a draw call each. The picture stays as
/// if each thing had been drawn when it came: it joins an earlier run of its kind only when nothing since then touches
/// it. A `Kind` is what must be the same within a run.
template <class Kind>
class DrawRuns {
public:
    /// What goes at once; a single `add` must not bring more.
    static constexpr size_t most_vertices = 1 << 16;

    /// `prepare` sets GL up for a run, and answers what its indices make: `GL_TRIANGLES` or `GL_LINES`. A run for which
    /// it throws, as for a shader that the driver refuses, is left out.
    explicit DrawRuns(std::function<GLenum(const Kind&)> prepare) : m_prepare(std::move(prepare)) {}

    /// Answers where the vertices go, until the next call. The box must hold all of them, and the indices count from
    /// the first.
    std::span<Vertex> add(const Kind& kind, const DrawBox& box, size_t vertex_count, const auto& indices)
    {
        if (m_vertex_count + vertex_count > most_vertices)
            flush();
        const size_t first = m_vertex_count, count = std::ranges::size(indices);
        // Nothing is counted before there is room for it: memory may not suffice.
        make_room(m_index_count + count);
        const size_t run = run_for(kind, box);
        if (m_pieces.empty() || m_pieces.back().run != run)
            m_pieces.push_back({run});
        m_pieces.back().count += count;
        m_runs[run].count += count;
        m_vertex_count += vertex_count;
        for (const auto index : indices)
            m_indices[m_index_count++] = uint16_t(first + index);
        return {&m_vertices[first], vertex_count};
    }

    bool empty() const { return m_runs.empty(); }
    bool any(auto predicate) const { return std::ranges::any_of(m_runs, predicate, &Run::kind); }

    void flush()
    {
        if (empty())
            return;
        size_t start = 0;
        for (Run& run : m_runs)
            run.end = std::exchange(start, start + run.count);
        for (auto from = m_indices.begin(); const auto& [run, count] : m_pieces) {
            std::copy_n(from, count, m_in_order.begin() + m_runs[run].end);
            from += count;
            m_runs[run].end += count;
        }
        gl_state().load(std::span(m_vertices).first(m_vertex_count), std::span(m_in_order).first(m_index_count));
        for (const Run& run : m_runs) {
            try {
                const GLenum mode = m_prepare(run.kind);
                gl_state().draw(mode, run.end - run.count, run.count);
            } catch (const std::exception& failure) {
                base::logOnce(base::LogPriority::Error, "main", base::reasonOf(failure));
            }
        }
        discard();
    }

    void discard()
    {
        m_runs.clear();
        m_pieces.clear();
        m_index_count = 0;
        m_vertex_count = 0;
    }

private:
    struct Run {
        Kind kind;
        DrawBox box;
        size_t count = 0; ///< of its indices
        size_t end = 0;   ///< where they end once they are in order
    };

    /// Indices that came one after the other for the same run.
    struct Piece {
        size_t run, count = 0;
    };

    void make_room(size_t index_count)
    {
        if (index_count <= m_indices.size())
            return;
        m_in_order.resize(2 * index_count);
        m_indices.resize(2 * index_count);
    }

    size_t run_for(const Kind& kind, const DrawBox& box)
    {
        constexpr size_t reach = 8; // looking further back finds hardly more

        for (size_t back = 1; back <= std::min(m_runs.size(), reach); ++back) {
            const size_t index = m_runs.size() - back;
            if (m_runs[index].kind == kind) {
                m_runs[index].box.add(box);
                return index;
            }
            if (m_runs[index].box.touches(box))
                break;
        }
        m_runs.push_back({kind, box});
        return m_runs.size() - 1;
    }

    std::function<GLenum(const Kind&)> m_prepare;
    std::vector<Run> m_runs;
    std::vector<Piece> m_pieces;
    std::vector<Vertex> m_vertices = std::vector<Vertex>(most_vertices); ///< always of full size
    std::vector<uint16_t> m_indices, m_in_order;                         ///< grow when needed, the first one last
    size_t m_vertex_count = 0, m_index_count = 0;
};

} // namespace plat
