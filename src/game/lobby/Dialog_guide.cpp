#include "game/lobby/Dialog_guide.h"

#include "game/profile/UserInfo.h"
#include "shell/Dialog_pushTips.h"

Widget_guide::Widget_guide(RtAgent& owner, UIBase& father, int entry, const Guide& guide)
    : GameWidget(owner, "slt_guide", father),
      ball_(own<Action_mainBall>(symbols["cont_act_mainBall"], entry)) {
    ball_->ballStart();
    symbols.label("txt_guide_desc").setText(guide.desc);
    symbols.label("fnt_guide_reward_num").setText(guide.num);
    guide.title.create(*symbols["cont_guide_title_text"].getNode(), rtAgent);
    listeners_ += selectors.listen("btn_guide_go_evTapped", [this] { evGo(); });
    listeners_ += symbols.button("btn_guide_go").evDisabledTouch.add([this] { evGo(); });
}

Dialog_guide::Dialog_guide(const Record& finished) : Dialog_mainFrame("guide") {
    symbols["ver_mainFrame"].hide();
    const auto guides = Config_guide::getGuideDatas();
    symbols.list("hor_mainFrame")
        .createList(
            [&](UIBase& cell, int entry) {
                const Guide& guide = *guides[entry - 1];
                auto& made = entries_.emplace_back(own<Widget_guide>(rtAgent, cell, entry, guide));
                made->setGuidePass(finished[guide.id].flag());
                made->setOpen(entry == 1 || finished[guide.id].flag());
                made->evGo.always([this, entry, &guide] { choose(entry, guide); });
                return made.get();
            },
            static_cast<int>(guides.size()));
    evClose.always([this] { dialogHide(); });
    dialogShow();
}

// The first entry can be played again; of the others one can see the pages once more.
void Dialog_guide::choose(int entry, const Guide& guide) {
    if (entry == 1) return evLesson("guideHitBall");
    if (the<UserInfo>().getIsGuideEnd(guide.id) && !guide.guideID.empty())
        return dialogHide([this, &guide] { evPages(guide.guideID.front()); });
    toast(toasts::notOpen);
}
