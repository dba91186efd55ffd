/*
 * Turns a wiring into a list of fixtures, and that list into the outline, path and images that the
 * volume view draws. Test steps, clicks and address searches all end in Light(), which sends a
 * fixture to the rig, keeps its index in `lit` and repaints. A new wiring makes old indices void,
 * so SetWiring() leaves nothing lit.
 */
#include "grelmo/windows/patch/easy/3d_matrix_view.h"

#include "common/base/texts.h"
#include "grelmo/patch/patch_result.h"
#include "grelmo/patch/test_output.h"
#include "grelmo/patch/universe_colors.h"
#include "grelmo/windows/patch/parts/patch_controls.h"

namespace {

QVector3D CellOf(const WiredFixture &fixture) {
    return {float(fixture.x), float(fixture.y), float(fixture.z)};
}

}  // namespace

void C3DMatrixView::SetWiring(const Wiring &newWiring) {
    wiring = newWiring;
    fixtures = WireFixtures(wiring);
    const QSize size(wiring.columns, wiring.rows);
    if (!IsComplete(wiring, fixtures)) {
        fixtures.clear();
        order.outline.reset();
    } else if (!order.outline || order.outline->size != size || int(order.outline->stages.size()) != wiring.stages) {
        SetOutline(MakeOutline(size, wiring.stages));
    }
    notice = fixtures.empty() ? Translate(Text::NoFreeAddress) : QString();
    // Both calls follow the new fixtures: the path is built anew, and `lit`, an index into the old
    // list, is dropped before Recolor() can use it.
    ShowPath(showsPath);
    Light(kNone);
}

void C3DMatrixView::ShowPath(bool on) {
    showsPath = on;
    order.path.reset();
    if (on) {
        const auto path = std::make_shared<CVolumePainter::Path>();
        for (const WiredFixture &fixture : fixtures) {
            path->push_back(CentreOf(CellOf(fixture)));
        }
        order.path = path;
    }
    Redraw();
}

void C3DMatrixView::SetPlaying(bool on) {
    isPlaying = on;
    Light(kNone);
}

void C3DMatrixView::Light(int fixture) {
    if (fixture != kNone) {
        output.Light(fixtures[size_t(fixture)].channel, wiring.channels);
    } else if (lit != kNone) {
        output.Darken();
    }
    lit = fixture;
    Recolor();
}

template <class Test>
void C3DMatrixView::LightFirst(Test test) {
    const auto found = std::find_if(fixtures.begin(), fixtures.end(), test);
    Light(found == fixtures.end() ? kNone : int(found - fixtures.begin()));
}

void C3DMatrixView::SelectByAddress(int channel) {
    // Just the first channel of a fixture matches: with three channels each from 0 on, 3 lights
    // the second fixture, while 4 leaves none lit.
    LightFirst([channel](const WiredFixture &fixture) { return fixture.channel == channel; });
}

bool C3DMatrixView::Pick(const QPoint &point) {
    const std::optional<QVector3D> cell = CellAt(point);
    // An empty optional equals no cell, so a click that hits none darkens what was lit.
    LightFirst([&cell](const WiredFixture &fixture) { return CellOf(fixture) == cell; });
    if (lit != kNone) {
        emit setAddress(fixtures[size_t(lit)].channel);
    }
    return lit != kNone;
}

void C3DMatrixView::Recolor() {
    order.stages.clear();
    for (int stage = 0; stage < wiring.stages && !fixtures.empty(); ++stage) {
        order.stages.emplace_back(wiring.columns, wiring.rows, QImage::Format_RGB32).fill(Qt::black);
    }
    const auto paint = [this](const WiredFixture &fixture, const QColor &color) {
        // Images count rows from the top, the wiring from the bottom: of 4 rows, y 0 goes to image
        // row 3.
        order.stages[size_t(fixture.z)].setPixel(fixture.x, wiring.rows - 1 - fixture.y, color.rgb());
    };
    if (!isPlaying && !fixtures.empty()) {
        for (const WiredFixture &fixture : fixtures) {
            const int universe = fixture.channel / kUniverseChannels;
            if (fixture.channel % kUniverseChannels == wiring.firstAddress || output.IsHighlighted(universe)) {
                paint(fixture, UniverseColor(universe));
            }
        }
        // Later colours cover earlier ones: red the universe's colour, and the white of the lit
        // fixture both.
        paint(fixtures.front(), Qt::red);
    }
    if (lit != kNone) {
        paint(fixtures[size_t(lit)], Qt::white);
    }
    Redraw();
}
