/*
 * Plays key frames in a loop and turns a pose into a matrix. Update adds the elapsed time to that
 * of the current key frame, passes over those that have ended, and ShowBetween mixes the pose from
 * the previous key frame and the current one.
 */
#include "grelmo/effects/objects/sequence.h"

#include <cmath>

#include "grelmo/effects/effect_colors.h"
#include "grelmo/effects/gl/3d_object.h"

QMatrix4x4 Transformation::Matrix() const {
    QMatrix4x4 matrix;
    matrix.translate(position);
    RotateAboutAxes(matrix, rotation);
    matrix.scale(size);
    return matrix;
}

void CSequence::Start() {
    current = 0;
    time = 0;
    isRunning = true;
    Update(0);
}

void CSequence::SetCurrent(int index) {
    if (index >= 0 && size_t(index) < transformations.size()) {
        current = size_t(index);
        pose = transformations[current];
        isRunning = false;
    }
}

void CSequence::RemoveTransformation(int index) {
    if (index >= 0 && size_t(index) < transformations.size()) {
        transformations.erase(transformations.begin() + index);
        Start();
    }
}

void CSequence::Update(int elapsedMs) {
    if (transformations.empty()) {
        pose.size = {};
    }
    if (!isRunning || transformations.empty()) {
        return;
    }
    // The list is public and may have shrunk since the last call.
    current %= transformations.size();
    double cycle = 0;
    for (const Transformation &frame : transformations) {
        cycle += std::max(frame.duration, 0);
    }
    if (cycle == 0 || speed <= 0) {
        pose = transformations[current];
        return;
    }
    double played = std::fmod((time + elapsedMs) * speed, cycle);
    // With durations 1000 and 500, speed 2 and 600 ms from the start, 1200 is played: 200 remain
    // in the second frame, a share of 0.4. Frames without a duration are passed over, so the
    // division below never meets 0.
    while (played >= transformations[current].duration) {
        played -= std::max(transformations[current].duration, 0);
        current = (current + 1) % transformations.size();
    }
    time = played / speed;
    ShowBetween(float(played / transformations[current].duration));
}

void CSequence::ShowBetween(float share) {
    const Transformation &from = transformations[(current > 0 ? current : transformations.size()) - 1];
    const Transformation &to = transformations[current];
    pose.color = MixPixels(share, PixelOf(to.color), PixelOf(from.color));
    for (const auto part : {&Transformation::size, &Transformation::position, &Transformation::rotation}) {
        pose.*part = from.*part * (1 - share) + to.*part * share;
    }
}
