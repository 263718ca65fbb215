// The widget of a list or tree. It holds only the rows that the window has read, and asks for more.
#pragma once
#include "platform/display/widgets.hpp"
#include <QAbstractScrollArea>

namespace qt {

class Table final : public QAbstractScrollArea {
public:
    Table(QWidget* parent, Report);
    void mirror(const screen::ControlState&);
    void revealSelection(int neighbours = 0);  // and as many rows on either side
    QPoint belowSelection() const;
    int rowsInSight() const;
    bool editing() const { return list->editedColumn >= 0 && list->selected >= 0; }
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

    LineField* const editor;

private:
    struct Span {
        int column, left, width;
        bool fixed;
    };  // of a column that shows, as it stands now
    enum class Pull { None, Width, Header, Row };

    // table.cpp: measures and scrolling
    void resizeEvent(QResizeEvent*) override;
    void scrollContentsBy(int, int) override;
    void wheelEvent(QWheelEvent*) override;
    void followBar();
    void goWay(int way);
    void tellLater(screen::Input);
    void arrange();
    void scrollTo(std::int64_t place);
    void revealColumn(int);
    void askForMore();
    void placeEditor();
    int hiddenRows() const;  // of the whole list, that do not fit
    std::vector<Span> spans() const;
    int rowCount() const { return int(list->rows.size()); }
    int firstRow() const;
    bool ledElsewhere(const screen::ListState& before) const;
    int rowHeight() const;
    int headerHeight() const;
    int rowTop(int row) const { return headerHeight() + (row - firstRow()) * rowHeight(); }
    int rowAt(int y) const;  // -1 = none
    int columnAt(int x) const;
    int treeColumn() const;
    static int indentOf(const screen::Row&);

    // table_widths.cpp
    int naturalWidth(int column) const;
    void measureContents(const screen::ListState& before);
    int neededWidth(int column) const;
    bool flexible(int column) const;
    void fitColumns();

    // table_paint.cpp
    void paintEvent(QPaintEvent*) override;
    void focusInEvent(QFocusEvent*) override { repaintAll(); }
    void focusOutEvent(QFocusEvent*) override { repaintAll(); }
    void repaintAll();
    void paintHeader(QPainter&, const Span&) const;
    void paintGroups(QPainter&, const std::vector<Span>&, bool fixed) const;
    void paintCell(QPainter&, int row, const Span&) const;
    void paintIcon(QPainter&, int number, QRect& room, bool alone) const;
    void paintMarks(QPainter&) const;
    QColor rowColour(int row) const;

    // table_mouse.cpp
    bool viewportEvent(QEvent*) override;
    void mousePressEvent(QMouseEvent*) override;
    void mouseMoveEvent(QMouseEvent*) override;
    void mouseReleaseEvent(QMouseEvent*) override;
    void mouseDoubleClickEvent(QMouseEvent*) override;
    void dragEnterEvent(QDragEnterEvent*) override;
    void dragMoveEvent(QDragMoveEvent*) override;
    void dragLeaveEvent(QDragLeaveEvent*) override;
    void dropEvent(QDropEvent*) override;
    int edgeAt(QPoint) const;  // the column whose right edge is there, in the header
    bool onBranchMark(QPoint) const;
    QString tipAt(QPoint) const;
    void startDrag();

    Report report;
    std::shared_ptr<const screen::ListState> list;
    int number = 0, wishedLines = 0, wishedCharacters = 0;
    std::vector<int> widths;    // pixels, by column
    std::vector<int> contents;  // the widest text that each has shown; never less, so that columns stand still
    bool sizedByHand = false;   // from then on no column moves by itself
    std::int64_t top = 0;       // place of the first row in sight; may lie among rows still to come
    bool asked = false, arranging = false, painted = false;
    int wheelRest = 0;
    int wishedWay = 0, jumpedTo = 0;  // where the slider stands, and what the window was told; of `wholeWay`
    bool jumping = false;             // its answer is due
    Pull pull = Pull::None;
    QPoint pressedAt;
    std::int64_t pressedPlace = -1;  // of the row there
    int pulledColumn = -1, pulledWidth = 0, pulledRow = -1, targetColumn = -1, targetRow = -1;
};

constexpr int cellPadding = 5, levelIndent = 16, sortMarkWidth = 12;

}
