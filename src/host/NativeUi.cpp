#include "host/NativeUi.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "host/App.h"
#include "host/Display.h"
#include "host/Loop.h"
#include "host/Pictures.h"

namespace {

constexpr Color rgb(int code, double alpha = 1) {
    return {(code >> 16 & 255) / 255.0, (code >> 8 & 255) / 255.0, (code & 255) / 255.0, alpha};
}

constexpr Color textColor = rgb(0xF4EFE3), brass = rgb(0xE3B65B), mainText = rgb(0x2B1B05);

// A box with round corners: a colour from top to bottom, and a line around it. The edge fades over `soft`
// pixels.
struct BoxLook {
    double radius;
    Color top, bottom;
    double line = 0;
    Color lineColor = {};
    double soft = 1;
};

Bitmap paintBox(int width, int height, const BoxLook& look) {
    Bitmap bitmap{width, height, {}};
    bitmap.pixels.reserve(size_t(width) * height * 4);
    double margin = look.radius + (look.soft - 1) / 2;
    auto mix = [](double from, double to, double k) { return from + (to - from) * k; };
    for (int y = 0; y < height; ++y) {
        double down = (y + 0.5) / height, fillAlpha = mix(look.top.a, look.bottom.a, down);
        for (int x = 0; x < width; ++x) {
            // How far the pixel lies outside the box: below zero inside it.
            double dx = std::abs(x + 0.5 - width / 2.0) - width / 2.0 + margin;
            double dy = std::abs(y + 0.5 - height / 2.0) - height / 2.0 + margin;
            double corner = std::hypot(std::max(dx, 0.0), std::max(dy, 0.0));
            double outside = corner + std::min(std::max(dx, dy), 0.0) - look.radius;
            double cover = std::clamp(0.5 - outside / look.soft, 0.0, 1.0);
            double line = look.line > 0 ? std::clamp(0.5 + outside + look.line, 0.0, 1.0) : 0;
            auto add = [&](double fill, double edge) {
                bitmap.pixels += static_cast<char>(std::lround(255 * cover * mix(fill, edge, line)));
            };
            add(mix(look.top.r, look.bottom.r, down) * fillAlpha, look.lineColor.r * look.lineColor.a);
            add(mix(look.top.g, look.bottom.g, down) * fillAlpha, look.lineColor.g * look.lineColor.a);
            add(mix(look.top.b, look.bottom.b, down) * fillAlpha, look.lineColor.b * look.lineColor.a);
            add(fillAlpha, look.lineColor.a);
        }
    }
    return bitmap;
}

} // namespace

struct NativeUi::Dialog {
    std::string message, title;
    std::vector<std::string> buttons;
    std::function<void(int)> done;

    Size view;         // for which it was laid out
    double since = -1; // when it came to the screen
    NodePtr root;
    std::vector<NodePtr> buttonNodes;
    std::vector<Box> places; // of the buttons, in view pixels
    int pressed = -1;

    void layOut(Display& display);
    int buttonAt(double x, double y) const {
        for (size_t i = 0; i < places.size(); ++i)
            if (places[i].contains(x, y)) return int(i);
        return -1;
    }
    void press(int button) {
        pressed = button;
        for (size_t i = 0; i < buttonNodes.size(); ++i)
            buttonNodes[i]->setBrightness(int(i) == button ? 1.25 : 1);
    }
};

// Everything is painted in the size in which it is seen, so edges and letters are sharp on every screen.
void NativeUi::Dialog::layOut(Display& display) {
    view = display.view();
    double k = display.pixelsPerContent();
    auto px = [k](double units) { return int(std::lround(units * k)); };
    const int width = px(560), padding = px(32), buttonWidth = px(208), buttonHeight = px(64), gap = px(24);

    auto titleText = std::make_shared<PlainText>(title, px(28), brass);
    auto messageText = std::make_shared<PlainText>(message, px(22), textColor, width - 2 * padding);
    int titleHeight = title.empty() ? 0 : int(titleText->getSize().h) + px(12);
    int messageHeight = int(messageText->getSize().h);
    int height = padding + titleHeight + messageHeight + px(28) + buttonHeight + padding;

    root = std::make_shared<DisplayNode>();
    root->setPosition(std::round(view.w / 2), std::round(view.h / 2));
    double top = -height / 2;
    int shade = px(48);
    root->add<Painting>(paintBox(width + shade, height + shade,
                                 {px(14) + 1.0, rgb(0, 0.5), rgb(0, 0.5), 0, {}, double(shade)}))
        ->setPosition(0, px(8));
    root->add<Painting>(paintBox(
        width, height, {px(14) + 0.0, rgb(0x1B2A37, 0.96), rgb(0x14202B, 0.96), px(2) + 0.0, brass}));
    titleText->setPosition(0, std::round(top + padding + titleText->getSize().h / 2));
    root->append(titleText);
    messageText->setPosition(0, std::round(top + padding + titleHeight + messageHeight / 2.0));
    root->append(messageText);

    places.clear();
    buttonNodes.clear();
    int count = int(buttons.size());
    double y = top + height - padding - buttonHeight / 2;
    double right = (count * buttonWidth + (count - 1) * gap) / 2.0;
    for (int i = 0; i < count; ++i) { // the first, where the right thumb lies
        double x = std::round(right - i * (buttonWidth + gap) - buttonWidth / 2.0);
        BoxLook look = i == 0
                           ? BoxLook{px(12) + 0.0, rgb(0xF6C453), rgb(0xE08E1B), px(2) + 0.0, rgb(0xFFE3A0)}
                           : BoxLook{px(12) + 0.0, rgb(0x3A5266), rgb(0x2E4354), px(2) + 0.0, rgb(0x56707F)};
        NodePtr button = root->add<Painting>(paintBox(buttonWidth, buttonHeight, look));
        button->setPosition(x, y);
        button->add<PlainText>(buttons[size_t(i)], px(24), i == 0 ? mainText : textColor);
        buttonNodes.push_back(button);
        double cx = root->x + x, cy = root->y + y;
        places.push_back(
            {cx - buttonWidth / 2, cy - buttonHeight / 2, cx + buttonWidth / 2, cy + buttonHeight / 2});
    }
}

NativeUi::NativeUi() {
    Input& input = the<Input>();
    input.overTouch = [this](const TouchInput& input) { return touch(input); };
    input.overKey = [this](const KeyInput& input) { return key(input); };
    input.overText = [this](const std::string& text) {
        TextField* field = focused();
        if (field) field->type(text);
        return field || !dialogs_.empty();
    };
    draw_ = the<Display>().evOverlay.add([this](Canvas& canvas) { draw(canvas); });
}

NativeUi::~NativeUi() {
    Input& input = the<Input>();
    input.overTouch = {};
    input.overKey = {};
    input.overText = {};
}

void NativeUi::confirm(std::string message, std::string title, std::string button,
                       std::function<void()> done) {
    show(std::move(message), std::move(title), {std::move(button)}, [done = std::move(done)](int) {
        if (done) done();
    });
}

void NativeUi::confirmCancel(std::string message, std::string title, std::string yes, std::string no,
                             std::function<void(bool yes)> done) {
    show(std::move(message), std::move(title), {std::move(yes), std::move(no)},
         [done = std::move(done)](int button) {
             if (done) done(button == 0);
         });
}

void NativeUi::show(std::string message, std::string title, std::vector<std::string> buttons,
                    std::function<void(int)> done) {
    auto dialog = std::make_unique<Dialog>();
    dialog->message = std::move(message);
    dialog->title = std::move(title);
    dialog->buttons = std::move(buttons);
    dialog->done = std::move(done);
    dialogs_.push_back(std::move(dialog));
    focus(nullptr);
}

std::shared_ptr<void> NativeUi::coverFields() {
    focus(nullptr);
    auto cover = std::make_shared<char>();
    covers_.push_back(cover);
    return cover;
}

std::shared_ptr<void> NativeUi::topCover() {
    std::erase_if(covers_, [](auto& cover) { return cover.expired(); });
    return covers_.empty() ? nullptr : covers_.back().lock();
}

bool NativeUi::isSeen(const TextField& field) {
    return topCover() == field.cover_.lock();
}

std::string NativeUi::message() const {
    return dialogs_.empty() ? "" : dialogs_.front()->message;
}

void NativeUi::answer(int button) {
    if (dialogs_.empty()) return;
    auto dialog = std::move(dialogs_.front());
    dialogs_.pop_front();
    guarded(the<Loop>(), "the answer to a dialog", [&] { dialog->done(button); });
}

void NativeUi::draw(Canvas& canvas) {
    // The system's keyboard follows the focus. Whoever closes it by its own key leaves the field.
    if (typing_ && !SDL_IsTextInputActive()) focus(nullptr);
    typing_ = focused();
    if (typing_ != bool(SDL_IsTextInputActive())) typing_ ? SDL_StartTextInput() : SDL_StopTextInput();
    for (TextField* field : fields_)
        if (isSeen(*field)) field->draw(canvas);
    if (dialogs_.empty()) return;
    Dialog& dialog = *dialogs_.front();
    Display& display = the<Display>();
    if (dialog.view.w != display.view().w || dialog.view.h != display.view().h) dialog.layOut(display);
    if (dialog.since < 0) dialog.since = the<Loop>().now();
    double shown = std::min(1.0, (the<Loop>().now() - dialog.since) / 0.12 + 0.1);
    canvas.fillView(rgb(0, 0.45 * shown));
    dialog.root->setAlpha(shown);
    dialog.root->drawTree(canvas);
}

bool NativeUi::touch(const TouchInput& touch) {
    if (touch.kind == TouchKind::down) {
        if (!press(touch)) return false;
        touches_.insert(touch.index);
        return true;
    }
    if (!touches_.contains(touch.index)) return false;
    if (touch.kind != TouchKind::move) touches_.erase(touch.index);
    if (dialogs_.empty()) return true;
    Dialog& dialog = *dialogs_.front();
    int button = dialog.pressed;
    if (button < 0) return true;
    bool over = dialog.buttonAt(touch.x, touch.y) == button;
    if (touch.kind != TouchKind::move) dialog.press(-1);
    if (touch.kind == TouchKind::up && over) answer(button);
    return true;
}

// A finger comes down: true when it lands on something of ours.
bool NativeUi::press(const TouchInput& touch) {
    if (!dialogs_.empty()) {
        Dialog& dialog = *dialogs_.front();
        dialog.press(dialog.buttonAt(touch.x, touch.y));
        return true;
    }
    for (auto field = fields_.rbegin(); field != fields_.rend(); ++field) {
        Point point = (*field)->moved().inverse()({touch.x, touch.y});
        if (!isSeen(**field) || !(*field)->place_.contains(point.x, point.y)) continue;
        focus(*field);
        (*field)->touch(point.x);
        return true;
    }
    focus(nullptr); // and the game gets the touch, so that its button works at once
    return false;
}

bool NativeUi::key(const KeyInput& key) {
    if (!key.down) return keys_.erase(key.key) > 0;
    TextField* field = focused();
    if (dialogs_.empty() && !field) return false;
    keys_.insert(key.key);
    if (!dialogs_.empty()) {
        int last = int(dialogs_.front()->buttons.size()) - 1;
        if (key.key == "Return")
            answer(0);
        else if (key.key == "Escape")
            answer(last);
    } else if (key.key == "Return" || key.key == "Escape") {
        focus(nullptr);
    } else if (key.key == "Tab") {
        auto next = std::find(fields_.begin(), fields_.end(), field) + 1;
        focus(next == fields_.end() ? fields_.front() : *next);
    } else {
        field->key(key.key);
    }
    return true;
}

TextField* NativeUi::focused() const {
    auto found =
        std::find_if(fields_.begin(), fields_.end(), [](TextField* field) { return field->focused_; });
    return found == fields_.end() ? nullptr : *found;
}

void NativeUi::focus(TextField* field) {
    for (TextField* other : fields_) other->focused_ = other == field;
    if (!field) return;
    const Matrix moved = field->moved();
    const Point first = moved({field->place_.l, field->place_.t}),
                last = moved({field->place_.r, field->place_.b});
    the<Display>().setTypingPlace({first.x, first.y, last.x, last.y});
}
