#include "platform/common/dialogs/picturestore.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include <filesystem>
#include <fmt/format.h>
#include <utility>

namespace {

class ZdjeciaViewer final : public WINDOWMANAGER {
public:
    ZdjeciaViewer(ref article, int32 caller) : WINDOWMANAGER("Zdjecia_Viewer", "Zdjęcia"), caller(caller)
    {
        showArticle(one<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU={}", article));
        PreviousArticle.hidden = NextArticle.hidden = caller == THREAD();  // a form, which has one article
        Add.hidden = Remove.hidden = Default.hidden =
            !NextArticle.hidden || Request != changeRecord || !may("ArtykZdjeciaE", warehouseOfArticle(article));
        FirstField = !Add.hidden ? &Add : NextArticle.hidden ? &Close : &NextArticle;
        layout(
            column(Picture, row(Place, stretch(), NextPicture), row(Add, Remove, Default, PreviousArticle, NextArticle, stretch(), Close)));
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

    void showArticle(text wanted)
    {
        index = wanted;
        const std::string name = one<std::string>("select top 1 NAZWA from ARTYKUL where INDEKS_KATALOGOWY={} and ID_MAGAZYNU={}", index,
                                                  GLO::ID_MAGAZYNU_LAST ? GLO::ID_MAGAZYNU_LAST : GLO::ID_MAGAZYNU);
        title = "Zdjęcia: " + (name.empty() ? index : name);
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
        Remove.disabled = pictures.empty();
        Default.disabled = place == 0;
    }

    void add()
    {
        const std::string path =
            chooseFile("Dodaj zdjęcie", FileChoice::Open, GLO::CUDOCUMENTS, "Zdjęcia (*.jpg *.jpeg *.png *.JPG *.JPEG *.PNG)");
        if (path.empty()) return;
        Blob picture;
        if (!PLIKTOBLOB(path, picture)) return MSG_OSTRZEZENIE("Nie udało się odczytać pliku:|" + path);
        if (!picture.bytes.starts_with("\x89PNG") && !picture.bytes.starts_with("\xFF\xD8"))
            return MSG_OSTRZEZENIE("Zdjęcie musi być plikiem JPG lub PNG!");
        change([&] { storePicture(index, std::filesystem::path(path).filename().string(), std::move(picture)); });
        showPicture(pictures.size() - 1);
    }

    void remove()
    {
        if (confirmed("Czy usunąć to zdjęcie?")) change([&] { removePicture(index, pictures[place]); });
    }

    void makeDefault()
    {
        change([&] { makeDefaultPicture(index, pictures[place]); });
    }

    void change(const std::function<void()>& work)
    {
        doneOrWarned(work);
        pictures = picturesOf(index);
        showPicture(0);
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
    std::string index;
    std::vector<ref> pictures;
    std::size_t place = 0;
    bool attended = false, stepping = false;
    Image Picture{*this, {.lines = 18, .width = 60}};
    Label Place{*this, ""};
    Button NextPicture{*this, "&Kolejne zdjęcie", &ZdjeciaViewer::nextPicture, {.icon = "foto"}};
    Button Add{*this, command::add, &ZdjeciaViewer::add};
    Button Remove{*this, command::remove, &ZdjeciaViewer::remove};
    Button Default{*this, "U&staw domyślne", &ZdjeciaViewer::makeDefault, {.icon = "32redchk"}};
    Button PreviousArticle{*this, "&Poprzedni artykuł", &ZdjeciaViewer::previousArticle, {.icon = "up", .key = Key::PageUp}};
    Button NextArticle{*this, "&Następny artykuł", &ZdjeciaViewer::nextArticle, {.icon = "dn", .key = Key::PageDown}};
    Button Close{*this, command::close, &ZdjeciaViewer::closes};
};

}

void ZDJECIA_VIEWER(text, ref id, int32 caller) { ZdjeciaViewer{id, caller}.Run(); }
