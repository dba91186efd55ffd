#pragma once

#include <QWidget>
#include <array>

#include "common/timeline/audio_filter.h"

class QButtonGroup;
class QLabel;
class QSpinBox;

/// The kind of a media block's filter and its frequencies, for the dialogs that edit it.
class CFilterFields : public QWidget {
    Q_OBJECT

public:
    using Pictures = std::array<QPixmap, 3>;  // by AudioFilter::Kind

    /// The kinds stand in a row above the frequencies, or in a column beside them. Only below a row does a field that
    /// the kind has no use for keep its place.
    CFilterFields(const TimeMedia &media, Qt::Orientation kindsRun, const Pictures &pictures, QWidget *parent);

    AudioFilter Filter() const;
    /// The usual frequencies of the chosen kind. Without a signal.
    void ResetFrequencies();

signals:
    void changed();

private:
    QLayout *NewKinds(const Pictures &pictures);
    QLayout *NewFrequencies();
    void ShowFilter(const AudioFilter &filter);

    const bool isRow;
    QButtonGroup *kinds;
    QLabel *frequencyLabel, *bandStartLabel;
    QSpinBox *frequency, *bandStart;
};
