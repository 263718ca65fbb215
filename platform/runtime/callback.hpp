// What a control or list calls back: a member function of its window, or any callable.
#pragma once
#include "platform/values/numbers.hpp"
#include <functional>

class Window;

constexpr byte goOn = 0, notifyLevel = 5;  // what a handler answers; 5 stops what would follow

// The function answers `byte` or nothing, which counts as goOn. An empty callback answers goOn too.
template <class... A> class Callback {
public:
    Callback() = default;
    template <class W, class R> Callback(R (W::*member)(A...))
        : body([member](Window& window, A... a) { return answer(member, static_cast<W&>(window), a...); })
    {}
    template <class F>
    requires(std::is_invocable_v<F&, A...> && !std::is_member_pointer_v<F>) Callback(F callable)
        : body([callable](Window&, A... a) mutable { return answer(callable, a...); })
    {}
    explicit operator bool() const { return bool(body); }
    byte operator()(Window& window, A... a) const { return body ? body(window, a...) : goOn; }
private:
    template <class F, class... B> static byte answer(F& f, B&... b)
    {
        using R = std::invoke_result_t<F&, B&...>;
        static_assert(!std::is_same_v<R, bool>, "a handler answers goOn or notifyLevel, not true or false");
        if constexpr (std::is_void_v<R>) return std::invoke(f, b...), goOn;
        else return byte(std::invoke(f, b...));
    }
    std::function<byte(Window&, A...)> body;
};
using Handler = Callback<>;
