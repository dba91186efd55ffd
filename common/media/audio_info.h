#pragma once

#include <QAudioFormat>
#include <QIODevice>

/// Takes recorded samples block by block and measures how loud each block is. Only the first channel counts.
class CAudioInfo : public QIODevice {
    Q_OBJECT

public:
    explicit CAudioInfo(const QAudioFormat &format, QObject *parent = nullptr);

    /// Factor on every sample
    void SetGain(double factor) { gain = factor; }
    /// Loudest sample of the last block, 0.0 to 1.0
    double GetPeak() const { return peak; }
    /// Average sample of the last block, 0.0 to 1.0
    double GetMean() const { return mean; }
    double GetBlockMs() const { return blockMs; }
    /// When the last block grew loud, in milliseconds of sound received. This is the time of a beat in it, however long
    /// the blocks are.
    double GetRiseTime() const { return riseTime; }

signals:
    /// A block was measured. Formats that can't be read never get here.
    void update();

protected:
    qint64 readData(char *, qint64) override { return 0; }
    qint64 writeData(const char *data, qint64 length) override;

private:
    QAudioFormat format;
    quint32 maximum;
    double gain = 1.0;
    double peak = 0.0;
    double mean = 0.0;
    double blockMs = 0.0;
    double riseTime = 0.0;
    qint64 framesBefore = 0;
};
