#pragma once

#include <QtGui/QMatrix4x4>
#include <QtGui/QOpenGLBuffer>
#include <memory>
#include <vector>

class CGlCanvas;
class QImage;
class QOpenGLShaderProgram;
class QOpenGLTexture;

/// A vertex then turns about z first, then about y, then about x.
void RotateAboutAxes(QMatrix4x4 &matrix, const QVector3D &degrees);

/// How the triangles of an object get their colour.
enum class Surface {
    Color,          ///< the object's colour
    TranspColor,    ///< the same with an alpha of 0.2
    Texture,        ///< opaque
    AlphaTexture,   ///< darkened towards black by the alpha of the draw
    TranspTexture,  ///< translucent, with the alpha of the draw
    TextureColor,   ///< tinted with the colour of each vertex; keeps its own alpha
};

/// Floats of a vertex: x, y, z; then s, t of the texture; then red, green, blue.
enum VertexStride { kPlainVertex = 3, kTexturedVertex = 5, kTintedVertex = 8 };

/// A list of triangles that is uploaded once and drawn often.
class CGlMesh {
public:
    explicit CGlMesh(VertexStride stride) : stride(stride) {}

    /// They are uploaded again at the next draw.
    std::vector<float> &EditVertices();
    /// With the program that is bound.
    void Draw(CGlCanvas &canvas);

private:
    VertexStride stride;
    std::vector<float> vertices;
    QOpenGLBuffer buffer;
    bool uploaded = false;
};

/// Triangles with a colour or a texture and a place in space. Objects belong to a painter: they are drawn, given
/// textures and destroyed on its thread.
class C3DObject {
public:
    C3DObject(Surface surface, VertexStride stride);
    virtual ~C3DObject();

    QVector3D color;  ///< red, green, blue, 0 to 1
    QMatrix4x4 transform;
    CGlMesh mesh;

    void Rotate(float aboutX, float aboutY, float aboutZ) { RotateAboutAxes(transform, {aboutX, aboutY, aboutZ}); }
    /// The first row lies at t = 0, and the nearest pixel is shown. False for a null image, which changes nothing.
    bool SetTexture(const QImage &image);
    void RemoveTexture();

    void Draw(CGlCanvas &canvas, const QMatrix4x4 &projection, const QMatrix4x4 &view = {}, float alpha = 1);

private:
    Surface surface;
    std::unique_ptr<QOpenGLTexture> texture;
};
