#include "poster.h"

#include "cast.h"

namespace {

void turn_round(Image& image) {
    for (int y = 0; y < image.h; ++y) std::reverse(&image.at(0, y), &image.at(0, y) + image.w);
}

struct Cut {
    Image image;
    V2 feet;
};
Cut draw(Figure& figure, const Extra& e) {
    const float zoom = e.tall / 150;
    const Body body = solve(figure.build, figure.motion(e.state).pose(e.frame));
    figure.settle(body);
    const V2 feet{(figure.stand.x + 40) * zoom, (figure.stand.y + 40) * zoom};
    Sketch s(int((CELL_W + 80) * zoom), int((CELL_H + 44) * zoom), Place{feet}.scaled(zoom), zoom > 3 ? 2 : 3);
    figure.draw(s, body);
    Cut cut{s.finish(), feet};
    if (e.turned) turn_round(cut.image), cut.feet.x = float(cut.image.w) - feet.x;
    return cut;
}

// Puts a figure into the picture, lit like the place around it.
void put_lit(Image& picture, const Image& cut, V2 corner, Col lamp, Col rim, float wide) {
    const auto solid_at = [&](V2 q) { return q.x < 0 || q.y < 0 || q.x >= float(cut.w) || q.y >= float(cut.h) ? 0 : cut.at(int(q.x), int(q.y)).a; };
    const V2 from{whole(corner.x), whole(corner.y)};
    picture.paint({from.x, from.y, from.x + float(cut.w), from.y + float(cut.h)}, [&](V2 p) {
        const V2 q = p - from;
        const Col c = cut.at(int(q.x), int(q.y));
        if (c.a == 0) return c;
        float edge = 0;  // edges that catch light from behind and above
        for (const float k : {0.4f, 0.7f, 1.f})
            edge += (1 - 0.5f * solid_at(q + V2{-0.8f, -0.8f} * (k * wide)) - 0.5f * solid_at(q + V2{0.9f, -0.6f} * (k * wide))) / 3;
        Col out = c * lamp + light(rim, edge * c.a);
        out.a = c.a;
        return out;
    });
}

}  // namespace

void stand(Image& picture, const Extra& e) { stand(picture, *make_figure(e.who), e); }
void stand(Image& picture, const View& view, Col light, Col rim, std::initializer_list<Extra> extras) {
    for (Extra e : extras) e.feet = spot(view, e.feet.x, e.tall), e.light = light, e.rim = rim, stand(picture, e);
}
void stand(Image& picture, Figure& figure, const Extra& e) {
    const Cut cut = draw(figure, e);
    const V2 wide{e.tall * 0.34f, e.tall * 0.055f};
    picture.paint({e.feet.x - wide.x * 1.5f, e.feet.y - wide.y * 2, e.feet.x + wide.x * 1.5f, e.feet.y + wide.y * 2}, [&](V2 p) {
        return Col{0, 0, 0, 0.62f * smooth(1.3f, 0.2f, length(V2{(p.x - e.feet.x) / wide.x, (p.y - e.feet.y) / wide.y}))};
    });
    put_lit(picture, cut.image, e.feet - cut.feet, e.light, e.rim, e.tall / 70);
}

void park(Image& picture, const std::string& craft, V2 middle, float wide, bool turned, Col lamp, Col rim) {
    Image drawn = draw_craft(craft);
    if (turned) turn_round(drawn);
    const Image cut = drawn.scaled(int(wide), int(wide * float(drawn.h) / float(drawn.w)));
    put_lit(picture, cut, middle - V2{float(cut.w), float(cut.h)} * 0.5f, lamp, rim, wide / 130);
}

void loom(Scene& scene, const Extra& e, float strength) {
    Extra half = e;  // half the size is enough for a figure in the clouds
    half.feet = e.feet * 0.5f, half.tall = e.tall / 2;
    const float scale = scene.view.scale * 2;
    scene.sky = [cut = draw(*make_figure(half.who), half), half, strength, scale, before = scene.sky](V2 p) {
        const Col c = before(p);
        const V2 q = p * (1 / scale) - half.feet + cut.feet;
        if (q.x < 1 || q.y < 1 || q.x > float(cut.image.w) - 1 || q.y > float(cut.image.h) - 1) return c;
        const Col s = cut.image.sample(q);
        return mix(c, half.light * (0.04f + 0.85f * bright(s)) + s * (0.10f * bright(half.light)),
                   s.a * strength * smooth(0.85f, 0.45f, q.y / float(cut.image.h)));
    };
}
