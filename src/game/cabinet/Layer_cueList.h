#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/cabinet/CueLayer.h"
#include "game/cabinet/Widget_cueBox.h"
#include "shell/InputLock.h"
#include "toolkit/ui/Node.h"

// The cues side by side, of which one stands in the frame: that is the chosen one.
class Layer_cueList : public CueLayer {
public:
    using Cues = std::vector<Cue::Ptr>;
    static Cues allCues(); // of the game; the player's own as they have them

    explicit Layer_cueList(gameui::CCSRoot& place);

    Layer_cueList& withCueList(Cues cues); // the cards stay; see `updateCueBoxes`
    void createCueList();
    void updateCueBoxes();
    Widget_cueBox& getCurrentCueBox() { return *boxes_.at(index_ - 1); }
    int getIndex() const { return index_; } // of the chosen one, from 1

    void setPieceCount(double pieces) { symbols.label("fnt_cueList_piece_num").setText(pieces); }
    void hidePieceCount();
    enum class Type { cabinet, match };
    void setType(Type type); // shows the buttons that it has there
    void setEquipBtnState(Cue::OwnState state);

    void choose(std::optional<int> index = {}); // from 1; without one, the chosen one again
    void chooseByCueID(const std::string& cueID);

    void enter(Done done = {});
    void leave(Done done = {});

    Event<const Cue::Ptr&> evChooseCue, evUseCue;
    Event<> evScreenClose;
    std::shared_ptr<ParticleEmitter> piecePtc; // what a cue that is being levelled takes

private:
    void catchScroll();
    void bringHere(double x);
    void rest(int pin);
    void showFrame(int quality);
    const Cue::Ptr& chosen() const { return cues_.at(index_ - 1); }

    Cues cues_;
    std::vector<Own<Widget_cueBox>> boxes_;
    std::map<std::string, int> indexOf_;
    int index_ = 1, pin_ = 1, frame_ = 0;
    std::shared_ptr<ui::Node> scroll_;
    InputLock moving_;
    Timer fading_;
};
