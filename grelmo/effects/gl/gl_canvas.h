#pragma once

#include <QtGui/QImage>
#include <QtGui/QOpenGLFunctions>
#include <map>
#include <memory>
#include <vector>

class QOpenGLFramebufferObject;
class QOpenGLShaderProgram;

/// What went wrong while drawing, for the user.
struct GlFailure {
    QString title;
    QString text;
};

/// Where the attributes "vertex", "texCoord" and "color" lie in every program.
enum GlAttribute { kVertexAttribute, kTexCoordAttribute, kColorAttribute };

/// A shader program that all drawings of a thread share.
struct GlProgram {
    GlProgram();
    ~GlProgram();

    std::unique_ptr<QOpenGLShaderProgram> linked;  ///< null when it can't be used
    QString log;                                   ///< why the fragment shader didn't compile, until somebody told it
    int slowDraws = 0;
};

/// What a painter draws with: the functions, programs and framebuffers of one OpenGL context. It lives on the thread
/// of that context.
class CGlCanvas : public QOpenGLFunctions {
public:
    CGlCanvas();
    ~CGlCanvas();

    /// Of the picture that is being drawn.
    QSize Size() const { return size; }
    /// Compiled at first use and kept, also when that failed. `label` names it in the log.
    GlProgram &Program(const QString &vertexFile, const QString &fragmentFile, const char *label);
    void Report(const GlFailure &failure) { failures.push_back(failure); }

    // For the thread, around each drawing.

    /// Makes an opaque black framebuffer the target. False when there is none of that size.
    bool Begin(const QSize &pictureSize);
    /// Into an opaque image, whose memory is used again when its size fits.
    void ReadBack(QImage &image);
    std::vector<GlFailure> TakeFailures() { return std::exchange(failures, {}); }

private:
    QOpenGLFramebufferObject &Framebuffer();

    QSize size;
    std::vector<std::unique_ptr<QOpenGLFramebufferObject>> framebuffers;  ///< the one used last is the last
    std::map<std::pair<QString, QString>, GlProgram> programs;
    std::vector<GlFailure> failures;
};
