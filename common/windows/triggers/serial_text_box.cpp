/*
 * Frames a picture, a label and a one-line text field that takes the spare width; the text is read
 * and changed through the public field.
 */
#include "common/windows/triggers/serial_text_box.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>

#include "common/windows/triggers/trigger_kind_box.h"

CSerialTextBox::CSerialTextBox(const QString &shown) : QGroupBox(QStringLiteral("RS232")), text(new QLineEdit(shown)) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(4, 6, 4, 4);
    row->addWidget(NewTriggerPicture(Pic::SerialPlug));
    row->addWidget(NewTriggerLabel(Text::Commands));
    row->addWidget(text, 1);
}
