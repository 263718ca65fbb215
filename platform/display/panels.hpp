// The containers that places are made of.
#pragma once
#include "platform/display/widgets.hpp"
#include <QSplitter>
#include <QStackedWidget>

class QTabBar;
class QVBoxLayout;

namespace qt {

// A column with a titled frame; without a title only the column.
class GroupPanel final : public QWidget {
public:
    explicit GroupPanel(QWidget* parent);
    void setTitle(const QString&, QColor);
    QSize minimumSizeHint() const override;
    QVBoxLayout* const column;

private:
    void paintEvent(QPaintEvent*) override;
    QFont titleFont() const;
    QString title;
    QColor ink;
};

// Buttons in a line that goes on below when the window is too narrow for it.
class ButtonFlow final : public QWidget {
public:
    explicit ButtonFlow(QWidget* parent);
    void add(QWidget* button) { items.push_back(button); }  // null: what follows keeps to the right
    void arrange();
    int unbrokenWidth = 560;  // it widens its window up to this before it wraps
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

private:
    void resizeEvent(QResizeEvent*) override { arrange(); }
    std::vector<QWidget*> items;
    int neededHeight = buttonHeight;
    QSize inOneLine;
};

// The page in front alone says how little room will do: in a small workspace only a page that is too large for it scrolls.
class Pages final : public QStackedWidget {
public:
    explicit Pages(QWidget* parent);
    QSize minimumSizeHint() const override;
};

class TabPanel final : public QWidget {
public:
    explicit TabPanel(QWidget* parent);
    QTabBar* const bar;
    Pages* const pages;

private:
    void paintEvent(QPaintEvent*) override;
};

// Keeps the share of its first side at every size.
class SplitPanel final : public QSplitter {
public:
    SplitPanel(bool vertical, QWidget* parent, std::function<void(int thousandths)> moved);
    void setShare(int thousandths);

private:
    void resizeEvent(QResizeEvent*) override;
    bool eventFilter(QObject*, QEvent*) override;
    QSplitterHandle* createHandle() override;
    void divide();
    std::function<void(int)> moved;
    int share = 0;
    bool held = false;
};

}
