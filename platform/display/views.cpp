#include "platform/display/views.hpp"
#include "platform/display/icons.hpp"
#include "platform/values/pictures.hpp"
#include "platform/values/tips.hpp"
#include <QCheckBox>
#include <QCursor>
#include <QMouseEvent>
#include <QPainter>
#include <QProgressBar>
#include <QRadioButton>
#include <QSlider>
#include <QToolTip>

using screen::ControlState, screen::Gesture, screen::Look;

namespace qt {
namespace {

// The coloured frame that a window may put around a control.
class Outline final : public QWidget {
public:
    explicit Outline(QWidget* around) : QWidget(around)
    {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        resize(around->size());
        around->installEventFilter(this);
    }

private:
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() == QEvent::Resize) resize(parentWidget()->size());
        return false;
    }
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        drawPanel(painter, rect(), Qt::transparent, palette().color(QPalette::Button), 2);
    }
};

// A text, or a value with its caption as the label.
class TextView final : public View {
public:
    TextView(QWidget* parent, Report report) : View(std::move(report)), words(new Label(parent))
    {
        widget = words;
        label = new Label(parent);
    }

private:
    void apply(const ControlState& now, const ControlState&) override
    {
        showsValue = showsValue || !now.shown.empty() || !now.picture.empty();
        bool number = startsWith(now.picture, "n") || startsWith(now.picture, "@n");
        words->yields = showsValue;
        words->alignment = number ? Qt::AlignRight : Qt::AlignLeft;
        words->wishedCharacters = now.width || !number ? now.width : std::min(mostDigits, int(widthOf(now.picture)));
        words->setSizePolicy(number ? QSizePolicy::Fixed : QSizePolicy::Preferred, QSizePolicy::Fixed);
        words->setContentsMargins(number ? gap : 0, 0, number ? gap : 0, 0);
        words->setAutoFillBackground(now.style.background >= 0);
        words->set(str(showsValue ? now.shown : now.caption), now.required);
        label->set(showsValue ? str(now.caption) : "");
    }
    Label* words;
    bool showsValue = false;
};

class ButtonView final : public View {
public:
    ButtonView(QWidget* parent, Report report) : View(std::move(report)), button(new Button(parent))
    {
        widget = button;
        QObject::connect(button, &Button::clicked, [this] { tell({.gesture = Gesture::Press, .on = !state().on}); });
    }

private:
    void apply(const ControlState& now, const ControlState&) override
    {
        QIcon icon = iconNamed(now.icon);
        bool blank = now.caption.empty() && icon.isNull() && !now.drop;
        button->set({blank ? "…" : str(now.caption), blank ? "" : str(now.keyHint), icon, now.standard, now.drop, now.on,
                     colourOf(now.style.colour, colour::ink), colourOf(now.style.background, colour::paper), now.width, now.lines});
    }
    Button* button;
};

template <class Box> class SwitchView final : public View {
public:
    SwitchView(QWidget* parent, Report report) : View(std::move(report)), box(new Mirror(parent))
    {
        widget = box;
        box->setAutoExclusive(false);
        box->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
        QObject::connect(box, &Box::clicked,
                         [this] { tell({.gesture = Gesture::Press, .on = state().look == Look::Radio || !state().on}); });
    }

private:
    struct Mirror final : Box {
        using Box::Box;
        void nextCheckState() override {}
        QSize sizeHint() const override
        {
            int hintWidth = QFontMetrics(hintFont(this->font())).horizontalAdvance(keyHint);
            return {Box::sizeHint().width() + lineGap + hintWidth, this->fontMetrics().height() + 2};
        }
        void paintEvent(QPaintEvent* event) override
        {
            Box::paintEvent(event);
            QPainter painter(this);
            painter.setFont(hintFont(this->font()));
            painter.setPen(QColor(this->isEnabled() ? colour::quiet : colour::faint));
            painter.drawText(this->rect().adjusted(Box::sizeHint().width(), 2, 0, 0), Qt::AlignVCenter, keyHint);
        }
        QString keyHint;
    };
    void apply(const ControlState& now, const ControlState&) override
    {
        box->keyHint = now.caption.empty() || contains(now.caption, now.keyHint) ? "" : str(now.keyHint);
        box->setText(str(now.caption));
        box->setIcon(iconNamed(now.icon));
        box->setChecked(now.on);
    }
    Mirror* box;
};

// A picture from bytes or by name, or a coloured region with a text.
class Canvas final : public QWidget {
public:
    using QWidget::QWidget;
    QSize sizeHint() const override { return wished; }
    QSize minimumSizeHint() const override { return wished.boundedTo({96, 72}); }
    QPixmap picture;
    QIcon icon;
    QString caption;
    QSize wished;
    bool neverEnlarged = false;  // the state `on` of an image
    std::function<void()> clicked;

private:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        QRect area({}, (picture.isNull() ? QSize(1, 1) : picture.size()).scaled(size(), Qt::KeepAspectRatio));
        if (neverEnlarged && !picture.isNull()) area.setSize(area.size().boundedTo(picture.size()));
        area.moveCenter(rect().center());
        if (!picture.isNull()) painter.drawPixmap(area, picture);
        else if (!icon.isNull()) icon.paint(&painter, area, Qt::AlignCenter, isEnabled() ? QIcon::Normal : QIcon::Disabled);
        else painter.drawText(rect(), int(Qt::AlignCenter) | Qt::TextShowMnemonic, caption);
    }
    void mousePressEvent(QMouseEvent* event) override
    {
        if (clicked && event->button() == Qt::LeftButton) clicked();
    }
};

class ImageView final : public View {
public:
    ImageView(QWidget* parent, Report report, bool region) : View(std::move(report)), canvas(new Canvas(parent))
    {
        widget = canvas;
        if (region) canvas->clicked = [this] { tell({.gesture = Gesture::Press}); };
    }

private:
    void apply(const ControlState& now, const ControlState& before) override
    {
        if (now.bytes != before.bytes && !canvas->picture.loadFromData(QByteArray::fromStdString(now.bytes))) canvas->picture = {};
        canvas->icon = iconNamed(now.icon);
        canvas->neverEnlarged = now.on;
        canvas->caption = !now.bytes.empty() && canvas->picture.isNull() ? "Nie można wyświetlić obrazu" : str(now.caption);
        canvas->setAutoFillBackground(now.style.background >= 0);
        int line = canvas->fontMetrics().height();
        int height = now.lines > 1 ? now.lines * line : !now.bytes.empty() ? 10 * line : iconSide;
        int width = std::max(height, canvas->fontMetrics().horizontalAdvance(canvas->caption));
        canvas->wished = {now.width ? characters(canvas->font(), now.width) : width, height};
        auto policy = !now.bytes.empty() || now.lines > 3 ? QSizePolicy::Expanding : QSizePolicy::Fixed;
        canvas->setSizePolicy(policy, policy);
        canvas->updateGeometry();
        canvas->update();
    }
    Canvas* canvas;
};

class ProgressView final : public View {
public:
    ProgressView(QWidget* parent, Report report) : View(std::move(report)), bar(new QProgressBar(parent)) { widget = bar; }

private:
    void apply(const ControlState& now, const ControlState&) override
    {
        bar->setMinimumWidth(characters(bar->font(), now.width ? now.width : 30));
        bar->setRange(now.low, now.high);
        bar->setValue(std::min(now.value, now.high));
    }
    QProgressBar* bar;
};

class SliderView final : public View {
public:
    SliderView(QWidget* parent, Report report) : View(std::move(report)), slider(new QSlider(Qt::Horizontal, parent))
    {
        widget = slider;
        label = new Label(parent);
        QObject::connect(slider, &QSlider::valueChanged, [this](int value) { tell({.gesture = Gesture::Change, .value = value}); });
        QObject::connect(slider, &QSlider::sliderMoved, [this](int value) {
            if (state().valueTip) QToolTip::showText(QCursor::pos(), QString::number(value), slider);
        });
    }
    bool uses(const screen::Stroke& stroke) const override { return lowers(stroke) || stroke.key == Key::Right || stroke.key == Key::Down; }
    void take(const screen::Stroke& stroke) override
    {
        if (uses(stroke)) slider->triggerAction(lowers(stroke) ? QSlider::SliderSingleStepSub : QSlider::SliderSingleStepAdd);
    }

private:
    static bool lowers(const screen::Stroke& stroke) { return stroke.key == Key::Left || stroke.key == Key::Up; }
    void apply(const ControlState& now, const ControlState&) override
    {
        QSignalBlocker silent(slider);
        slider->setOrientation(now.vertical ? Qt::Vertical : Qt::Horizontal);
        slider->setInvertedAppearance(now.vertical);  // the least value at the top
        slider->setTickPosition(now.tics > 0 ? QSlider::TicksBelow : QSlider::NoTicks);
        slider->setTickInterval(now.tics);
        slider->setMinimumSize(characters(slider->font(), now.width), now.lines * slider->fontMetrics().height());
        label->set(str(now.caption));
        slider->setRange(now.low, now.high);
        slider->setSingleStep(now.step);
        if (!slider->isSliderDown()) slider->setValue(now.value);
    }
    QSlider* slider;
};

QString tipFor(const ControlState& state)
{
    if (state.keyHint.empty()) return tipOf(str(state.tip));
    std::string words = withoutKeyName(state.tip);
    if (state.look != Look::DropList && !state.caption.empty()) return tipOf(str(words));  // the key stands beside the caption
    if (words.ends_with('.')) words.pop_back();
    return tipOf(str(words.empty() ? state.keyHint : words + " (" + state.keyHint + ")"));
}

}

void View::show(std::shared_ptr<const ControlState> next, bool anew)
{
    if (next == current && !anew && !told) return;
    static const ControlState blank;
    auto kept = std::exchange(current, std::move(next));
    const ControlState &before = kept ? *kept : blank, &now = *current;
    if (anew) agreed.reset();
    told = false;
    if (now.style != before.style || now.readOnly != before.readOnly) applyStyle();
    apply(now, before);
    widget->setEnabled(!now.disabled);
    if (now.tip != before.tip || now.keyHint != before.keyHint || now.caption != before.caption) widget->setToolTip(tipFor(now));
    if (label) label->setEnabled(!now.disabled);
    if (now.box == before.box) return;
    if (!outline) outline = new Outline(widget);
    outline->setPalette(QPalette(colourOf(now.box, Qt::transparent)));
    outline->setVisible(now.box >= 0);
}

void View::applyStyle()
{
    const screen::Style& style = current->style;
    QPalette palette;
    for (auto group : {QPalette::Active, QPalette::Inactive}) {
        for (auto role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText})
            palette.setColor(group, role, colourOf(style.colour, colour::ink));
        palette.setColor(group, QPalette::Base, colourOf(style.background, current->readOnly ? colour::header : colour::paper));
        palette.setColor(group, QPalette::Window, colourOf(style.background, colour::window));
    }
    widget->setPalette(palette);
    widget->setFont(fontOf(style));
}

void View::takeFocus(bool) { widget->setFocus(); }

void View::tell(screen::Input input) const
{
    input.control = current->number;
    reporter(std::move(input));
}

std::optional<QString> View::news(const std::string& shown)
{
    if (agreed == shown) return {};
    agreed = shown;
    edited = false;
    return str(shown);
}

void View::describeText(screen::Input& input, const QString& shown, int caret)
{
    input.shown = shown.toStdString();
    input.caret = caret;
    input.edited = std::exchange(edited, false);
    if (!input.edited) return;
    agreed = input.shown;
    told = true;
}

std::unique_ptr<View> makeView(const ControlState& state, QWidget* parent, Report report)
{
    switch (state.look) {
    case Look::Text:
    case Look::Prompt: return std::make_unique<TextView>(parent, report);
    case Look::Image:
    case Look::Region: return std::make_unique<ImageView>(parent, report, state.look == Look::Region);
    case Look::Button: return std::make_unique<ButtonView>(parent, report);
    case Look::Check:
        if (!state.icon.empty() && state.caption.empty()) return std::make_unique<ButtonView>(parent, report);
        return std::make_unique<SwitchView<QCheckBox>>(parent, report);
    case Look::Radio: return std::make_unique<SwitchView<QRadioButton>>(parent, report);
    case Look::Progress: return std::make_unique<ProgressView>(parent, report);
    case Look::Slider: return std::make_unique<SliderView>(parent, report);
    case Look::List: return makeListView(parent, report);
    case Look::Entry:
    case Look::Spin:
    case Look::Combo:
    case Look::Memo:
    case Look::DropList: return makeFieldView(state, parent, report);
    case Look::Group:
    case Look::Sheet:
    case Look::Tab:
    case Look::Splitter: break;
    }
    return nullptr;
}

}
