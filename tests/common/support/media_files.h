#pragma once

#include <QString>
#include <QStringList>

/// Path of a small media file that the ffmpeg program makes from the arguments; each is made once and deleted at the
/// end of the tests. The name must be new for new arguments.
QString MakeMedia(const QString &name, const QStringList &arguments);

/// A file of the name that holds just these bytes.
QString MakeFile(const QString &name, const QByteArray &content);

/// Arguments for a sound that clicks for 5 ms at every full half second, silent otherwise.
QStringList Clicks(double seconds, int rate = 44100, int channels = 2);

/// Arguments for a grey picture that grows lighter with every frame; FrameShown tells its number.
QStringList Greys(double seconds, int framesPerSecond = 25, const QString &size = "64x48");
int FrameShown(int grey);
