// What a control or list calls back: `&W::f` of its window, `{this, &C::f}` of a component, or any callable.
#pragma once
#include "platform/values/numbers.hpp"
#include <functional>
#include <typeinfo>

class Window;

constexpr byte goOn = 0, notifyLevel = 5;  // what a handler answers; 5 stops what would follow

[[noreturn]] void handlerOfAnotherClass(const std::type_info& handlers, const Window&);  // throws std::logic_error

// The function answers `byte` or nothing, which counts as goOn. An empty callback answers goOn too.
template <class... A> class Callback {
public:
    Callback() = default;
    template <class W, class R> Callback(R (W::*member)(A...))
        : body([member](Window& window, A... a) { return answer(member, as<W>(window), a...); }),
          checkClass([](Window& window) { as<W>(window); })
    {
        static_assert(std::is_base_of_v<Window, W>, "a member of anything but the window needs its object: {this, &C::f}");
    }
    template <class C, class Member>
    requires(std::is_member_function_pointer_v<Member>&& std::is_invocable_v<Member, C*, A...>) Callback(C* object, Member member)
        : body([object, member](Window&, A... a) { return answer(member, object, a...); })
    {}
    template <class F>
    requires(std::is_invocable_v<F&, A...> && !std::is_member_pointer_v<F>) Callback(F callable)
        : body([callable](Window&, A... a) mutable { return answer(callable, a...); })
    {}
    explicit operator bool() const { return bool(body); }
    byte operator()(Window& window, A... a) const { return body ? body(window, a...) : goOn; }
    // Throws as the call would, when this is a member of another class than the window's.
    void check(Window& window) const
    {
        if (checkClass) checkClass(window);
    }
private:
    template <class W> static W& as(Window& window)
    {
        if (auto* own = dynamic_cast<W*>(&window)) return *own;
        handlerOfAnotherClass(typeid(W), window);
    }
    template <class F, class... B> static byte answer(F& f, B&... b)
    {
        using R = std::invoke_result_t<F&, B&...>;
        static_assert(!std::is_same_v<R, bool>, "a handler answers goOn or notifyLevel, not true or false");
        if constexpr (std::is_void_v<R>) return std::invoke(f, b...), goOn;
        else return byte(std::invoke(f, b...));
    }
    std::function<byte(Window&, A...)> body;
    void (*checkClass)(Window&) = nullptr;
};
using Handler = Callback<>;
