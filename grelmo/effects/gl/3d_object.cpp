/*
 * Draws lists of triangles with a shader program chosen by the kind of surface. An object binds
 * the program, sets its values and its texture, and hands over to its mesh, which uploads changed
 * vertices and describes their layout to OpenGL. Buffers, textures and programs belong to an
 * OpenGL context, so one must be current during a draw and when a texture is set.
 */
#include "grelmo/effects/gl/3d_object.h"

#include <QtGui/QOpenGLShaderProgram>
#include <QtGui/QOpenGLTexture>

#include "grelmo/effects/gl/gl_canvas.h"

namespace {

struct SurfaceRow {
    QString vertexFile;
    QString fragmentFile;
    const char *label;
};

SurfaceRow Row(const char *vertex, const char *fragment, const char *label) {
    const QString folder = QStringLiteral(":/Grelmo/Resources/");
    return {folder + QLatin1String(vertex), folder + QLatin1String(fragment), label};
}

QOpenGLShaderProgram *ProgramOf(CGlCanvas &canvas, Surface surface) {
    // Indexed by the value of Surface: the rows must keep the order of that enum, one for each
    // value.
    static const SurfaceRow kRows[] = {
        Row("vertColor.vert", "fragColor.frag", "Color"),
        Row("vertColor.vert", "fragTranspColor.frag", "Color"),
        Row("vertTexture.vert", "fragTexture.frag", "Texture"),
        Row("vertTexture.vert", "fragAlphaTexture.frag", "Texture"),
        Row("vertTexture.vert", "fragTranspTexture.frag", "Texture"),
        Row("vertTextureColor.vert", "fragTextureColor.frag", "Particles"),
    };
    const SurfaceRow &row = kRows[int(surface)];
    return canvas.Program(row.vertexFile, row.fragmentFile, row.label).linked.get();
}

struct AttributeRow {
    GlAttribute attribute;
    int first;  ///< float of the vertex
    int count;
};
// A stride of 5 floats covers the first two rows; the colour would begin at float 5, outside the
// vertex, and is left off.
constexpr AttributeRow kAttributes[] = {{kVertexAttribute, 0, 3}, {kTexCoordAttribute, 3, 2}, {kColorAttribute, 5, 3}};

}  // namespace

void RotateAboutAxes(QMatrix4x4 &matrix, const QVector3D &degrees) {
    matrix.rotate(degrees.x(), 1, 0, 0);
    matrix.rotate(degrees.y(), 0, 1, 0);
    matrix.rotate(degrees.z(), 0, 0, 1);
}

std::vector<float> &CGlMesh::EditVertices() {
    // Marked at the call, not at the change: a reference kept past the next draw would alter
    // vertices that aren't uploaded again.
    uploaded = false;
    return vertices;
}

void CGlMesh::Draw(CGlCanvas &canvas) {
    // The buffer is created at the first draw, when a context is there; later calls to create find
    // it and do nothing.
    if (vertices.empty() || !buffer.create() || !buffer.bind()) {
        return;
    }
    // Set only once the buffer is bound, so after a failure the upload is still due.
    if (!std::exchange(uploaded, true)) {
        canvas.glBufferData(GL_ARRAY_BUFFER, qopengl_GLsizeiptr(vertices.size() * sizeof(float)), vertices.data(),
                            GL_STATIC_DRAW);
    }
    for (const AttributeRow &row : kAttributes) {
        if (row.first >= stride) {
            // Enabled attributes outlast a draw, so one left by a mesh with longer vertices has to
            // be turned off.
            canvas.glDisableVertexAttribArray(row.attribute);
            continue;
        }
        canvas.glEnableVertexAttribArray(row.attribute);
        // With a buffer bound, the pointer is an offset in bytes: texture coordinates start at 12
        // in a vertex of 20.
        canvas.glVertexAttribPointer(row.attribute, row.count, GL_FLOAT, GL_FALSE, stride * sizeof(float),
                                     reinterpret_cast<const void *>(row.first * sizeof(float)));
    }
    // The count is in vertices: 30 floats at stride 5 are 6 vertices, or two triangles.
    canvas.glDrawArrays(GL_TRIANGLES, 0, GLsizei(vertices.size() / stride));
    buffer.release();
}

C3DObject::C3DObject(Surface surface, VertexStride stride) : mesh(stride), surface(surface) {}

// Defined here because the header merely declares QOpenGLTexture, and destroying it needs the full
// class.
C3DObject::~C3DObject() = default;

bool C3DObject::SetTexture(const QImage &image) {
    if (image.isNull()) {
        return false;
    }
    // The storage has a fixed size, so another picture size needs a new texture; the same size
    // just replaces the pixels.
    if (!texture || QSize(texture->width(), texture->height()) != image.size()) {
        texture = std::make_unique<QOpenGLTexture>(QOpenGLTexture::Target2D);
        texture->setFormat(QOpenGLTexture::RGBA8_UNorm);
        texture->setSize(image.width(), image.height());
        texture->allocateStorage(QOpenGLTexture::RGBA, QOpenGLTexture::UInt8);
        texture->setMinMagFilters(QOpenGLTexture::Nearest, QOpenGLTexture::Nearest);
        texture->setWrapMode(QOpenGLTexture::ClampToEdge);
    }
    // Four bytes a pixel leave no padding between rows. The converted image lives until the call
    // has ended.
    texture->setData(QOpenGLTexture::RGBA, QOpenGLTexture::UInt8,
                     image.convertToFormat(QImage::Format_RGBA8888).constBits());
    return true;
}

void C3DObject::RemoveTexture() {
    texture.reset();
}

void C3DObject::Draw(CGlCanvas &canvas, const QMatrix4x4 &projection, const QMatrix4x4 &view, float alpha) {
    QOpenGLShaderProgram *program = ProgramOf(canvas, surface);
    if (!program || !program->bind()) {
        return;
    }
    // What a program doesn't declare is dropped.
    program->setUniformValue("projMatrix", projection);
    // The object's own transform acts first, then the view.
    program->setUniformValue("mvMatrix", view * transform);
    program->setUniformValue("color", color);
    program->setUniformValue("texture", 0);
    program->setUniformValue("alpha", alpha);
    // Binding 0 keeps an object without a texture from showing the one drawn before it.
    canvas.glBindTexture(GL_TEXTURE_2D, texture ? texture->textureId() : 0);
    mesh.Draw(canvas);
    program->release();
}
