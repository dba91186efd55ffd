#pragma once

#include <QtCore/QString>
#include <QtGui/QColor>
#include <vector>

// What the program knows of its built-in shaders. They count from 1; some are on no page and only come from files.

constexpr int kShaderCount = 448;
constexpr int kDefaultShader = 17;
/// The one that gets nine bars of the sound, and not three.
constexpr int kSpectrumShader = 76;

constexpr bool IsShader(int number) {
    return number >= 1 && number <= kShaderCount;
}

struct ShaderPage {
    /// "Effect BW1-350"
    QString Label(int number) const;

    QString name;
    QString code;
    std::vector<int> shaders;
};

struct ShaderCategory {
    QString name;
    std::vector<ShaderPage> pages;
};

/// In the order of the editor.
const std::vector<ShaderCategory> &ShaderCategories();

/// What a shader answers to.
struct ShaderTraits {
    bool usesSize = false;
    bool usesColor1 = false;
    bool usesColor2 = false;
    bool usesSound = false;
    bool isClock = false;  ///< its time is the time of day
    // What the editor proposes when the shader is picked.
    QColor color1 = Qt::white;
    QColor color2 = Qt::white;
};

/// It answers to nothing for a number that is no shader.
const ShaderTraits &GetShaderTraits(int number);
