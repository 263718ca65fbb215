// Texts: UTF-8, compared as Polish, letter case and trailing blanks ignored.
#pragma once
#include <compare>
#include <string>
#include <string_view>
#include <vector>

using text = std::string_view;

std::string CLIP(text);  // without trailing blanks
std::string UPPER(text);
std::string LOWER(text);
int compareTexts(text, text);                   // below, equal to or above 0, as a Polish dictionary sorts
bool same(text, text);                          // equal in that sense
std::string folded(text);                       // equal texts fold to equal bytes
std::string cut(text, std::size_t characters);  // the first characters, never half of one
std::size_t lengthOf(text);                     // characters, trailing blanks left out
bool contains(text whole, text part);           // letter case ignored
bool startsWith(text whole, text beginning);
std::string replaced(text source, text searched, text replacement);
std::vector<std::string> split(text source, char separator);
std::string fromWindows1250(text);
std::string toWindows1250(text);

// A text of at most N characters; what is longer is cut when it is assigned.
template <int N> class Text : public std::string {
public:
    static constexpr int maximum = N;
    Text() = default;
    Text(text t) { *this = t; }
    Text(const std::string& t) { *this = text(t); }
    Text(const char* t) { *this = text(t); }
    Text& operator=(text t)
    {
        if (t.size() <= N) assign(t);
        else assign(cut(t, N));
        return *this;
    }
    Text& operator=(const std::string& t) { return *this = text(t); }
    Text& operator=(const char* t) { return *this = text(t); }
    Text& operator+=(text t) { return *this = std::string(*this).append(t); }
    bool blank() const { return find_first_not_of(' ') == npos; }
};
template <int N> bool operator==(const Text<N>& a, text b) { return same(a, b); }
template <int N> bool operator==(const Text<N>& a, const std::string& b) { return same(a, b); }
template <int N> bool operator==(const Text<N>& a, const char* b) { return same(a, b); }
template <int N, int M> bool operator==(const Text<N>& a, const Text<M>& b) { return same(a, b); }
template <int N> bool operator==(const Text<N>& a, const Text<N>& b) { return same(a, b); }
