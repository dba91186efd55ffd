#pragma once

#include <QPixmap>
#include <QWidget>

/// Controls that the user has minimised, a row for each. A press on a row takes it out of the list.
class CMiniList : public QWidget {
    Q_OBJECT

public:
    /// The user lock guards the press.
    explicit CMiniList(int lockFeature, QWidget *parent = nullptr);

    void Add(int id, const QPixmap &icon, const QString &title);
    void Clear();
    bool IsEmpty() const { return rows.isEmpty(); }

signals:
    /// The owner brings the control back.
    void maximize(int id);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    struct Row {
        int id;
        QPixmap icon;
        QString title;
    };

    void RowsChanged();

    const int lockFeature;
    QVector<Row> rows;
};
