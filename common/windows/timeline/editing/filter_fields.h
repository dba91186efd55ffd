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
    /// A spin box, and the widget that holds it together with its buttons; that may be the box itself.
    struct NumberField {
        QWidget *whole;
        QSpinBox *box;
    };
    struct Look {
        /// The kinds stand in a row above the frequencies, else in a column beside them. Only below a row does a field
        /// that the kind has no use for keep its place.
        bool isRow;
        std::array<QPixmap, 3> pictures;  // by AudioFilter::Kind
        NumberField (*newField)(QWidget *parent);
    };

    CFilterFields(const TimeMedia &media, const Look &look, QWidget *parent);

    AudioFilter Filter() const;
    /// The usual frequencies of the chosen kind. Without a signal.
    void ResetFrequencies();

signals:
    void changed();

private:
    QLayout *NewKinds(const Look &look);
    QLayout *NewFrequencies();
    void ShowFilter(const AudioFilter &filter);

    const bool isRow;
    QButtonGroup *kinds;
    QLabel *frequencyLabel, *bandStartLabel;
    const NumberField frequency, bandStart;
};
