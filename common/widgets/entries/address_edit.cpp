/*
 * Lets only the beginnings of an address be typed and leaves the real test to Check.
 */
#include "common/widgets/entries/address_edit.h"

#include <QRegularExpressionValidator>

#include "common/base/texts.h"
#include "common/network/network_addresses.h"
#include "common/widgets/modal_boxes.h"

CAddressEdit::CAddressEdit(const QString &address, QWidget *parent) : QLineEdit(address, parent) {
    setAlignment(Qt::AlignCenter);
    // Each group may be empty, so that "192." can be typed on the way; 999 gets through too, and
    // Check turns it down.
    setValidator(new QRegularExpressionValidator(QRegularExpression(R"([0-9]{0,3}(\.[0-9]{0,3}){0,3})"), this));
}

bool CAddressEdit::Check() {
    if (ParseIpv4(text())) {
        return true;
    }
    ShowInformation(window(), Translate(Text::IpAddress), Translate(Text::BadAddress).arg('"' + text() + '"'));
    setFocus();
    selectAll();
    return false;
}
