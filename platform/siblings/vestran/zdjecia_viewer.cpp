#include "platform/kadris/window.hpp"
#include "platform/services/vestran/pictures.hpp"
#include "platform/services/vestran/sql.hpp"
#include <fmt/format.h>
#include <utility>

namespace {

class ZdjeciaViewer final : public WINDOWMANAGER {
public:
    ZdjeciaViewer(ref article, int32 caller) : WINDOWMANAGER("Zdjecia_Viewer", "Zdjęcia"), caller(caller)
    {
        showArticle(FUNCSQL("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU={}", article));
        PreviousArticle.hidden = NextArticle.hidden = caller == THREAD();  // a form, which has one article
        FirstField = NextArticle.hidden ? &Close : &NextArticle;
        layout(column(Picture, row(Place, stretch(), NextPicture), row(PreviousArticle, NextArticle, stretch(), Close)));
    }
private:
    byte TakeEvent() override
    {
        if (event() == Event::GainedFocus || event() == Event::LostFocus) attended = event() == Event::GainedFocus;
        if (event() != Event::Scanned) return WINDOWMANAGER::TakeEvent();
        obey(std::exchange(GLO::KONTEKST, ""));
        return notifyLevel;
    }

    byte Kill() override
    {
        ::post(Event::ViewerClosed, caller);
        return WINDOWMANAGER::Kill();
    }

    // The list says "Ukryj" whenever it loses the focus, also to this window.
    void obey(const std::string& word)
    {
        if (word == "Zamknij") closes();
        else if (word == "Pokaż") minimised = false;
        else if (word == "Ukryj") minimised = !attended;
        else showArticle(word);
        if (std::exchange(stepping, false)) toFront();
    }

    void showArticle(text index)
    {
        title = "Zdjęcia: "
                + FUNCSQL("select top 1 NAZWA from ARTYKUL where INDEKS_KATALOGOWY={} and ID_MAGAZYNU={}", index,
                          GLO::ID_MAGAZYNU_LAST ? GLO::ID_MAGAZYNU_LAST : GLO::ID_MAGAZYNU);
        pictures = picturesOf(index);
        showPicture(0);
    }

    void showPicture(std::size_t wanted)
    {
        place = wanted < pictures.size() ? wanted : 0;
        Picture.bytes = pictures.empty() ? "" : pictureOf(pictures[place]).bytes;
        Place.caption = pictures.empty() ? "Ten artykuł nie ma zdjęć." : fmt::format("Zdjęcie {} z {}", place + 1, pictures.size());
        if (!pictures.empty() && Picture.bytes.empty()) Place.caption += ": nie znaleziono pliku";
        NextPicture.disabled = pictures.size() < 2;
    }

    void nextPicture() { showPicture(place + 1); }
    void previousArticle() { step(Event::Reload); }
    void nextArticle() { step(Event::Next); }

    // The list comes to the front to move, and would hide the picture that was asked for.
    void step(Event direction)
    {
        stepping = true;
        ::post(direction, caller);
    }

    int32 caller;
    std::vector<ref> pictures;
    std::size_t place = 0;
    bool attended = false, stepping = false;
    Image Picture{*this, {.lines = 18, .width = 60}};
    Label Place{*this, ""};
    Button NextPicture{*this, "&Kolejne zdjęcie", &ZdjeciaViewer::nextPicture, {.icon = "foto"}};
    Button PreviousArticle{*this, "&Poprzedni artykuł", &ZdjeciaViewer::previousArticle, {.icon = "up", .key = Key::PageUp}};
    Button NextArticle{*this, "&Następny artykuł", &ZdjeciaViewer::nextArticle, {.icon = "dn", .key = Key::PageDown}};
    Button Close{*this, command::close, &ZdjeciaViewer::closes};
};

}

void ZDJECIA_VIEWER(text, ref id, int32 caller) { ZdjeciaViewer{id, caller}.Run(); }
