// The stored sale prices of ART, which change while the form is open. A cancel takes back what the form did to them, and nothing of what
// others did meanwhile.
#pragma once
#include "platform/tables/cena_artykulu.hpp"
#include <functional>
#include <map>

namespace article_form {

class PriceRows {
public:
    void begin();
    bool change(text call);      // false = refused; FILEERRORMSG says why
    bool changedIn(ref column);  // by a window that the form has opened; columns computed from others have followed
    bool restore();
    bool movedByOthers() const;  // since the form's last change
private:
    using Rows = std::map<ref, CenaArtykulu>;  // by column
    static Rows stored();
    void noteOthers(const std::function<bool(ref column)>& ours);
    Rows toRestore, left;  // `left` as the form left them last
};

}
