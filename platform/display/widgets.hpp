// The small widgets that controls, boxes and the main window share.
#pragma once
#include "platform/display/theme.hpp"
#include <QAbstractButton>
#include <QLineEdit>

namespace qt {

// Plain text with its access letter underlined, and a red star when the field beside it is required.
class Label : public QWidget {
public:
    explicit Label(QWidget* parent = nullptr);
    void set(const QString& caption, bool required = false);
    const QString& caption() const { return words; }
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

    int wishedCharacters = 0;
    bool yields = false;  // may be cut short when room is scarce
    Qt::Alignment alignment = Qt::AlignLeft;

private:
    void paintEvent(QPaintEvent*) override;
    void changeEvent(QEvent*) override;
    int flags() const;
    mutable QSize measured;
    QString words;
    bool starred = false;
};

QFont hintFont(QFont caption);  // of the key that is named beside a caption

// Never takes the focus by a click and never changes by itself.
class Button : public QAbstractButton {
public:
    struct Face {
        QString caption, keyHint;
        QIcon icon;
        bool standard = false, drop = false, on = false;
        QColor ink = colour::ink, fill = colour::paper;
        int wishedCharacters = 0, lines = 1;
    };
    explicit Button(QWidget* parent = nullptr);
    void set(Face);
    QSize sizeHint() const override;

private:
    void paintEvent(QPaintEvent*) override;
    int measureContent() const;
    int contentWidth = 0;
    Face face;
};

void tellCut(QWidget* field, int length);  // what was typed or pasted is longer than that

// A line of text no longer than its variable and picture allow.
class LineField : public QLineEdit {
public:
    explicit LineField(QWidget* parent = nullptr);
    void setPicture(::text picture, int length);
    bool holdsNumber() const;
    bool isReplacedWhole() const { return holdsNumber() || seeks; }
    void type(screen::Stroke);
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

    int wishedCharacters = 0;
    bool seeks = false;     // see ControlState
    bool untouched = true;  // by any click or key since the focus came

private:
    void focusOutEvent(QFocusEvent*) override;
    void mousePressEvent(QMouseEvent*) override;
    void mouseReleaseEvent(QMouseEvent*) override;
    void mouseDoubleClickEvent(QMouseEvent*) override;
    bool standsForNothing() const;
    std::string picture;
    int length = 0;
    bool showing = false;
    QPoint pressedAt;
    friend class LengthRule;
    friend void showText(LineField&, const QString&);
};

void showText(LineField&, const QString&);  // however long
bool editsText(const screen::Stroke&);      // does a field use this key itself?

}
