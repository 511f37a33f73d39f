#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace plat {

/// Column by column, as GL takes it.
using Matrix = std::array<float, 16>;

struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;
};

Matrix product(const Matrix& left, const Matrix& right);

/// Transformations multiply the top from the right, so the last one named is the first that a vertex meets.
/// Angles are in degrees.
class MatrixStack {
public:
    MatrixStack();

    const Matrix& top() const { return m_stack.back(); }
    void push();
    /// The bottom matrix stays.
    void pop();

    void load(const Matrix& matrix);
    void identity();
    void multiply(const Matrix& matrix);
    void translate(float x, float y, float z);
    void rotate(float degrees, float x, float y, float z);
    void scale(float x, float y, float z);
    void perspective(float vertical_degrees, float aspect, float near, float far);
    /// Flattens: z plays no part.
    void orthographic(float left, float right, float bottom, float top);
    void look_at(Vector3 eye, Vector3 centre, Vector3 up);

    /// Grows whenever the top changes.
    uint64_t revision() const { return m_revision; }

private:
    std::vector<Matrix> m_stack;
    uint64_t m_revision = 1;
};

/// GL thread only.
struct Matrices {
    MatrixStack projection;
    MatrixStack model_view;

    /// Pushes both stacks and maps x from 0 to `width`, and y from `top` to `bottom`, onto the viewport.
    void push_flat(float width, float top, float bottom);
    void pop();

    Matrix combined() const { return product(projection.top(), model_view.top()); }
    uint64_t revision() const { return projection.revision() + model_view.revision(); }
};

Matrices& matrices();

} // namespace plat
