#pragma once

#include <QDialog>

#include "common/widgets/dialog_copy.h"
#include "common/widgets/form.h"
#include "tarvik/model/forward.h"

/// One universe of channel marks as a grid. A click marks a channel as a dimmer, or takes its mark away.
class CSaDimmerChannelsWnd : public QWidget {
public:
    explicit CSaDimmerChannelsWnd(Layer &marks);

    void SetUniverse(int universe);
    static QRect CellRect(int channel);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    Layer &marks;
    size_t shown = 0;
};

/// Marks the channels on which the dimmer of a stand-alone interface acts. The show gets them with OK.
class CSaDimmerChannelsDlg : public QDialog {
public:
    explicit CSaDimmerChannelsDlg(QWidget *parent);

    void accept() override;

private:
    QWidget *NewSelectButton(const Form::CCaption &text, const std::vector<int> &channelTypes, quint8 mark);

    Layer marks;
    const Layer opening = marks;
    CSaDimmerChannelsWnd *const grid;
    CDialogCopy copy{*this, [this] { return marks != opening; }};
};
