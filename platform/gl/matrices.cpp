/*
 * Keeps the projection and model-view stacks and builds the usual transformations on them. Each
 * transformation makes a matrix and goes through `multiply` to `load`, which replaces the top and
 * raises the revision. Whoever has used a matrix can compare revisions to learn whether it must be
 * fetched again.
 */
#include "platform/gl/matrices.h"

#include <cmath>
#include <numbers>

namespace plat {
namespace {

constexpr Matrix unit_matrix = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

double radians(float degrees)
{
    return degrees * std::numbers::pi / 180;
}

Vector3 normalised(Vector3 v)
{
    const float length = std::hypot(v.x, v.y, v.z);
    // A vector of length 0 comes back as it is, which avoids a division by zero.
    return length > 0 ? Vector3{v.x / length, v.y / length, v.z / length} : v;
}

Vector3 cross(Vector3 a, Vector3 b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

} // namespace

Matrix product(const Matrix& left, const Matrix& right)
{
    Matrix result{};
    for (int column = 0; column < 4; ++column)
        for (int k = 0; k < 4; ++k)
            for (int row = 0; row < 4; ++row)
                result[column * 4 + row] += left[k * 4 + row] * right[column * 4 + k];
    return result;
}

MatrixStack::MatrixStack() : m_stack{unit_matrix} {}

void MatrixStack::push()
{
    m_stack.push_back(m_stack.back());
}

void MatrixStack::pop()
{
    if (m_stack.size() > 1)
        m_stack.pop_back();
    // `push` leaves the top as it was and so does not count; here it may differ.
    ++m_revision;
}

void MatrixStack::load(const Matrix& matrix)
{
    // An equal matrix keeps the revision, so nobody takes it for a change.
    if (matrix == top())
        return;
    m_stack.back() = matrix;
    ++m_revision;
}

void MatrixStack::identity()
{
    load(unit_matrix);
}

void MatrixStack::multiply(const Matrix& matrix)
{
    load(product(top(), matrix));
}

void MatrixStack::translate(float x, float y, float z)
{
    multiply({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1});
}

void MatrixStack::rotate(float degrees, float axis_x, float axis_y, float axis_z)
{
    const auto [x, y, z] = normalised({axis_x, axis_y, axis_z});
    const float s = std::sin(radians(degrees));
    const float c = std::cos(radians(degrees));
    const float t = 1 - c;
    // For 90 degrees about z, s is 1 and c is 0, so the first column is (0, 1, 0): x turns into y.
    multiply({t * x * x + c, t * x * y + s * z, t * x * z - s * y, 0, //
              t * x * y - s * z, t * y * y + c, t * y * z + s * x, 0, //
              t * x * z + s * y, t * y * z - s * x, t * z * z + c, 0, //
              0, 0, 0, 1});
}

void MatrixStack::scale(float x, float y, float z)
{
    multiply({x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1});
}

void MatrixStack::perspective(float vertical_degrees, float aspect, float near, float far)
{
    const float focal = 1 / std::tan(radians(vertical_degrees) / 2);
    const float depth = near - far;
    // With near 1 and far 3 the depth entries are -2 and -3: z = -1 gives -1 / 1 = -1, and z = -3
    // gives 3 / 3 = 1. Near must not equal far.
    multiply({focal / aspect, 0, 0, 0,        //
              0, focal, 0, 0,                 //
              0, 0, (far + near) / depth, -1, //
              0, 0, 2 * far * near / depth, 0});
}

void MatrixStack::orthographic(float left, float right, float bottom, float top)
{
    const float width = right - left;
    const float height = top - bottom;
    // From 0 to 200, x = 0 lands on -1 and x = 200 on 1. A top smaller than the bottom turns y
    // downwards; neither span may be 0.
    multiply({2 / width, 0, 0, 0,  //
              0, 2 / height, 0, 0, //
              0, 0, 0, 0,          //
              -(right + left) / width, -(top + bottom) / height, 0, 1});
}

void MatrixStack::look_at(Vector3 eye, Vector3 centre, Vector3 up)
{
    const Vector3 ahead = normalised({centre.x - eye.x, centre.y - eye.y, centre.z - eye.z});
    // `up` must not run along the line of sight, or the cross product is zero and the view
    // collapses.
    const Vector3 side = normalised(cross(ahead, up));
    const Vector3 above = cross(side, ahead);
    multiply({side.x, above.x, -ahead.x, 0, //
              side.y, above.y, -ahead.y, 0, //
              side.z, above.z, -ahead.z, 0, //
              0, 0, 0, 1});
    // Named last, so it meets a vertex first: the eye moves to the origin before the axes turn.
    translate(-eye.x, -eye.y, -eye.z);
}

void Matrices::push_flat(float width, float top, float bottom)
{
    for (MatrixStack* stack : {&projection, &model_view}) {
        stack->push();
        stack->identity();
    }
    projection.orthographic(0, width, bottom, top);
}

void Matrices::pop()
{
    projection.pop();
    model_view.pop();
}

Matrices& matrices()
{
    static Matrices instance;
    return instance;
}

} // namespace plat
