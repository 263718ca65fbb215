// A4 pages to draw on, measured in millimetres from the upper left corner.
#pragma once
#include "platform/values/texts.hpp"
#include <memory>

class Pdf {
public:
    enum Align { Left, Right, Centre };
    struct Font {
        double size = 8.5;  // points
        bool bold = false;
        Align align = Left;
        double grey = 0;  // 0 black, 1 white
        int lines = 0;    // most lines; what is longer ends in "…". 0 = any number
    };
    struct Box {
        double x, y, width, height;
    };

    explicit Pdf(bool landscape = false);
    ~Pdf();
    double width() const;
    double height() const;

    void addPage();         // and turns to it
    void turnTo(int page);  // from 0
    int pages() const;

    double write(text, double x, double y, double width, const Font&);  // wrapped; answers its height
    double heightOf(text, double width, const Font&);
    double widthOf(text, const Font&);
    void rule(double x, double y, double width, double grey = 0);
    void fill(const Box&, double grey);
    bool barcode(text code, const Box&, Align = Centre);  // false: it has no bars, or too thin ones to read

    std::string bytes(text title);
private:
    struct Body;
    std::unique_ptr<Body> own;
};
