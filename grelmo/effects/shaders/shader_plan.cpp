/*
 * Draws a fragment shader over the whole picture and gives up on one that is too slow. Draw gets
 * the program from the canvas, sets its uniforms, draws the plane and takes the time. The count of
 * slow draws and the log are kept in the canvas's program, not in the plan.
 */
#include "grelmo/effects/shaders/shader_plan.h"

#include <QtCore/QElapsedTimer>
#include <QtGui/QOpenGLShaderProgram>

#include "grelmo/effects/gl/gl_canvas.h"
#include "grelmo/effects/gl/shapes.h"

namespace {

/// The first draw also finishes the compilation, so it may be slow.
constexpr int kSlowDrawsToFail = 2;

void SetUniforms(QOpenGLShaderProgram &program, const CShaderPlan::Order &order, const QSize &size) {
    // The identity, since the corners of the plane already run from -1 to 1.
    program.setUniformValue("projMatrix", QMatrix4x4());
    program.setUniformValue("time", order.time);
    program.setUniformValue("resolution", size);
    program.setUniformValue("size", order.size);
    program.setUniformValue("color1", order.color1);
    program.setUniformValue("color2", order.color2);
    // The first four levels go out under two names; Qt ignores a uniform that the program doesn't
    // have.
    program.setUniformValue("spectrum", order.spectra[0]);
    program.setUniformValue("spectrum1", order.spectra[0]);
    program.setUniformValue("spectrum2", order.spectra[1]);
    program.setUniformValue("spectrum3", order.spectra[2]);
}

}  // namespace

QString CShaderPlan::FileOf(int number) {
    return QStringLiteral(":/Grelmo/Resources/Effects/fragEffect%1.frag").arg(number);
}

CShaderPlan::CShaderPlan() {
    AppendTexturedRectangle(plane.EditVertices(), {QPointF(-1, 1), QPointF(1, -1)}, {QPointF(0, 1), QPointF(1, 0)});
}

void CShaderPlan::Draw(CGlCanvas &canvas, const Order &order) {
    GlProgram &program =
        canvas.Program(QStringLiteral(":/Grelmo/Resources/Effects/vertEffect.vert"), order.file, "Shader Effect");
    if (program.linked && program.linked->bind()) {
        QElapsedTimer timer;
        timer.start();
        SetUniforms(*program.linked, order, canvas.Size());
        plane.Draw(canvas);
        program.linked->release();
        // GL only queues the drawing, so without this the timer would miss most of the work.
        canvas.glFinish();
        // Slow draws needn't follow each other: with a patience of 2000 ms, draws of 2500, 10 and
        // 2100 ms end the program at the third.
        if (timer.elapsed() >= order.patienceMs && ++program.slowDraws == kSlowDrawsToFail) {
            program.linked.reset();
            program.log = QStringLiteral("The shader takes too long on this computer.");
        }
    }
    if (!program.log.isEmpty()) {
        // Taking the log out keeps the next draw from reporting it again.
        canvas.Report({QStringLiteral("Shader Effect #%1").arg(order.number), std::exchange(program.log, {})});
    }
}
