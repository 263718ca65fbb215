// The running numbers that the open form has taken for the indexes and the barcode of ART.
#pragma once
#include "platform/procedures/articles/articles.hpp"

struct KategoriaArtykulu;

namespace article_form {

class TakenNumbers {
public:
    enum class Which { automatic, both };  // the first leaves out an index that the company numbers by hand
    void fillEmptyIndexes(const KategoriaArtykulu&, Which);
    void generateBarcode();
    void giveBackUnused();  // those of indexes that ART no longer bears
    void giveBackAll();
private:
    struct Taken {
        articles::Counter counter;
        articles::Numbered numbered;
    };
    void giveBack(const std::function<bool(const Taken&)>& which);
    std::vector<Taken> taken;
};

}
