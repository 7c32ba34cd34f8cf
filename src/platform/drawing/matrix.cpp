#include "platform/drawing/renderer.h"

Matrix::Matrix(const Transform& t) {
    const float c = std::cos(t.turn), s = std::sin(t.turn);
    xx = c * t.scale.x, xy = -s * t.scale.y;
    yx = s * t.scale.x, yy = c * t.scale.y;
    at = t.pivot + t.shift - Vec2{xx * t.pivot.x + xy * t.pivot.y, yx * t.pivot.x + yy * t.pivot.y};
}
Matrix Matrix::operator*(const Matrix& m) const {
    Matrix out;
    out.xx = xx * m.xx + xy * m.yx, out.xy = xx * m.xy + xy * m.yy;
    out.yx = yx * m.xx + yy * m.yx, out.yy = yx * m.xy + yy * m.yy;
    out.at = (*this)(m.at);
    return out;
}
Matrix Matrix::inverse() const {
    Matrix out;
    const float size = xx * yy - xy * yx, k = size != 0 ? 1 / size : 0;
    out.xx = yy * k, out.xy = -xy * k;
    out.yx = -yx * k, out.yy = xx * k;
    out.at = Vec2{out.xx * at.x + out.xy * at.y, out.yx * at.x + out.yy * at.y} * -1;
    return out;
}
float Matrix::scale() const { return std::sqrt(std::fabs(xx * yy - xy * yx)); }
