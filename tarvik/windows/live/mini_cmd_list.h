#pragma once

#include "tarvik/widgets/panels/mini_list.h"

class CLiveCmdWnd;

/// The rows of the live commands window that the user has minimised. It names them by their command ids.
class CMiniCmdList : public CMiniList {
public:
    explicit CMiniCmdList(QWidget *parent = nullptr);

    /// With the title and the icon of its title bar.
    void AddCommand(const CLiveCmdWnd &row);
};
