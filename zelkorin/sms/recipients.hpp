// The choice of a new mailing's recipients, among the contacts that have a mobile number and have agreed to messages.
#pragma once
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"

class RecipientChoice : public Component {
public:
    // `marks`: the kind of marked objects whose contractors are written to; `contactMarks`, when given, names the contacts themselves.
    RecipientChoice(Window&, int32 marks, int32 contactMarks);
    Node place() override;
    bool load();  // false = there is nobody, and the user was told
    bool anyMarked() const;
    bool storeFor(ref mailing) const;  // false: see FILEERRORMSG
private:
    enum Option : int32 { everybody = 1, firstOfContractor, defaults };
    struct Recipient : Group {
        COLUMN(ref,         ID_KONTAKTU);
        COLUMN(ref,         ID_KONTRAHENTA);
        COLUMN(std::string, TEL_KOM);
        COLUMN(std::string, ADRESAT);
        COLUMN(std::string, KONTRAHENT);
        COLUMN(byte,        ZAZNACZONY);
    };
    std::string condition() const;
    void toggle();
    void unmarkRepeated();

    const int32 marks, contactMarks;
    int32 option = everybody;
    std::vector<Recipient> all;
    Recipient current;
    DropList Which;
    Button Toggle, Repeated;
public:
    MemoryList People;
};
