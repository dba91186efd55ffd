/*
 * Keeps what one context needs from one drawing to the next: compiled programs by their pair of
 * files, and framebuffers by size. A drawing goes from Begin, which clears a target to opaque
 * black, through the painter's calls to ReadBack, which copies the bound framebuffer into an
 * image. Failures gather on the way until TakeFailures hands them over. The context has to be
 * current for all drawing, and for the constructor too.
 */
#include "grelmo/effects/gl/gl_canvas.h"

#include <QtCore/QFile>
#include <QtGui/QOpenGLFramebufferObject>
#include <QtGui/QOpenGLShaderProgram>
#include <algorithm>

namespace {

/// A view that is being resized asks for a new size with every picture.
constexpr size_t kKeptFramebuffers = 12;
constexpr QRgb kOpaque = 0xff000000;

bool AddShader(QOpenGLShaderProgram &program, QOpenGLShader::ShaderType type, const QString &path, QString &log) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        log = path + QStringLiteral(": ") + file.errorString();
        return false;
    }
    if (!program.addShaderFromSourceCode(type, file.readAll())) {
        log = program.log();
        return false;
    }
    return true;
}

void Build(GlProgram &result, const QString &vertexFile, const QString &fragmentFile, const char *label) {
    auto program = std::make_unique<QOpenGLShaderProgram>();
    QString vertexLog;
    if (!AddShader(*program, QOpenGLShader::Vertex, vertexFile, vertexLog)) {
        qDebug("Error : %s Vertex Shader", label);
        return;
    }
    if (!AddShader(*program, QOpenGLShader::Fragment, fragmentFile, result.log)) {
        qDebug("Error : %s Fragment Shader", label);
        return;
    }
    // Locations take effect at linking, so they have to be bound before it.
    program->bindAttributeLocation("vertex", kVertexAttribute);
    program->bindAttributeLocation("texCoord", kTexCoordAttribute);
    program->bindAttributeLocation("color", kColorAttribute);
    if (!program->link()) {
        qDebug("Error : %s Program Link", label);
        return;
    }
    // Set only after a successful link, so each earlier return leaves null.
    result.linked = std::move(program);
}

}  // namespace

GlProgram::GlProgram() = default;
GlProgram::~GlProgram() = default;

CGlCanvas::CGlCanvas() {
    initializeOpenGLFunctions();
}

CGlCanvas::~CGlCanvas() = default;

GlProgram &CGlCanvas::Program(const QString &vertexFile, const QString &fragmentFile, const char *label) {
    // A map doesn't move its entries, so the returned reference stays good when more programs are
    // added.
    const auto [entry, isNew] = programs.try_emplace({vertexFile, fragmentFile});
    if (isNew) {
        Build(entry->second, vertexFile, fragmentFile, label);
    }
    return entry->second;
}

QOpenGLFramebufferObject &CGlCanvas::Framebuffer() {
    const auto found = std::find_if(framebuffers.begin(), framebuffers.end(),
                                    [this](const auto &framebuffer) { return framebuffer->size() == size; });
    if (found != framebuffers.end()) {
        // Moves the match to the end: of A, B, C a hit on A leaves B, C, A. The front is thus the
        // one unused for longest, which goes when a thirteenth size comes.
        std::rotate(found, found + 1, framebuffers.end());
        return *framebuffers.back();
    }
    if (framebuffers.size() == kKeptFramebuffers) {
        framebuffers.erase(framebuffers.begin());
    }
    return *framebuffers.emplace_back(
        std::make_unique<QOpenGLFramebufferObject>(size, QOpenGLFramebufferObject::CombinedDepthStencil));
}

bool CGlCanvas::Begin(const QSize &pictureSize) {
    size = pictureSize;
    if (size.isEmpty() || !Framebuffer().bind()) {
        return false;
    }
    glViewport(0, 0, size.width(), size.height());
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    return true;
}

void CGlCanvas::ReadBack(QImage &image) {
    if (image.size() != size || image.format() != QImage::Format_ARGB32_Premultiplied) {
        image = QImage(size, QImage::Format_ARGB32_Premultiplied);
    }
    if (image.isNull()) {
        return;
    }
    const int width = size.width();
    // Rows of 32-bit pixels need no padding, so a step of `width` is exactly one row.
    QRgb *top = reinterpret_cast<QRgb *>(image.bits());
    glReadPixels(0, 0, width, size.height(), GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, top);
    // OpenGL counts rows from the bottom, and blending leaves less than full alpha behind.
    for (QRgb *bottom = top + qsizetype(size.height() - 1) * width; top <= bottom; top += width, bottom -= width) {
        // Each pass swaps an upper and a lower row. With a height of 3, rows 0 and 2 change places
        // and row 1 meets itself, which still makes it opaque.
        for (int x = 0; x < width; ++x) {
            const QRgb upper = top[x] | kOpaque;
            top[x] = bottom[x] | kOpaque;
            bottom[x] = upper;
        }
    }
}
