// The one look of the program: colours, measures, font, and the way from plain values to Qt's.
#pragma once
#include "platform/runtime/display.hpp"
#include <QColor>
#include <QFont>
#include <QString>
#include <functional>

class QPainter;
class QRectF;

namespace qt {

using Report = std::function<void(screen::Input)>;

namespace colour {
constexpr QRgb ink = 0x1f2933, quiet = 0x66727f, faint = 0xa3acb7, paper = 0xffffff, window = 0xf5f6f8, stripe = 0xf8f9fb,
               header = 0xedf0f4, line = 0xdde2e8, border = 0xbcc5d0, desk = 0xd5dce5, accent = 0x1f66c1, title = 0x24456e,
               hover = 0xe8f0fb, chosen = 0xcde1fa, resting = 0xe1e6ed, red = 0xcc2f35, green = 0x1e8a4c, amber = 0xd9820b;
}

constexpr int fieldHeight = 24, buttonHeight = 26, iconSide = 16, gap = 6, lineGap = 4, margin = 8;

void applyTheme();                        // once, when the application exists
int characters(const QFont&, int count);  // pixels that so many average characters take
QColor colourOf(int32 bgr, QColor otherwise);
int32 bgrOf(const QColor&);
QFont fontOf(const screen::Style&);
QString tipOf(const QString& plain);         // never read as markup
QChar accessLetter(const QString& caption);  // in capitals; null without one
void drawPanel(QPainter&, const QRectF&, QColor fill, QColor edge, double edgeWidth = 1);
void drawChevron(QPainter&, QPointF centre, Qt::ArrowType, QColor);

inline QString str(text utf8) { return QString::fromUtf8(utf8.data(), qsizetype(utf8.size())); }

}
