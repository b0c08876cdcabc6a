// A player without a plan: he pushes the stick anywhere, hits any button, and his machine stutters.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "tests/support/Battle.h"

inline bool OneIn(int number) { return Chance::Int(0, number) == 0; }

inline std::vector<Button*> TappableButtons() {
  std::vector<Button*> buttons = World::All<Button>();
  std::erase_if(buttons,
                [](const Button* button) { return !ui::WhyNotTappable(*button->object).empty(); });
  return buttons;
}

class RandomPlayer {
 public:
  struct Temper {
    bool givesUp;         // may leave a running battle, which is then neither won nor lost
    bool settles = true;  // may end a run that has no end of its own
  };

  static bool IsFighting() {
    return Time::scale > 0 && GamingUI::_instance->Gaming_Plane->IsVisible();
  }

  // One frame. Where the fight stands still he is quick to tap.
  static void Play(Temper temper) {
    const bool isFighting = IsFighting();
    if (OneIn(40)) drive::Stick(Chance::Float(-1, 1), Chance::Float(-1, 1));
    if (OneIn(isFighting ? 60 : 10)) HitSomething(temper);
    OneIn(30) ? World::Step(Chance::Float(0, .3f)) : World::Step();
  }

 private:
  // Any button that can be pressed, or any place.
  static void HitSomething(Temper temper) {
    const auto isForbidden = [&](const SceneObject* touched) {
      const GamingUI& display = *GamingUI::_instance;
      const Button* button = touched->Above<Button>();
      return button && ((!temper.givesUp && button == display.backhome_button.get()) ||
                        (!temper.settles && button == display.gameover_button.get()));
    };
    std::vector<Button*> buttons = TappableButtons();
    std::erase_if(buttons, [&](const Button* button) { return isForbidden(button->object); });
    if (!buttons.empty() && !OneIn(3)) {
      ui::Tap(*Chance::Pick(buttons)->object);
      return;
    }
    const vec2 point{Chance::Float(0, 720), Chance::Float(0, 1280)};
    const std::vector<SceneObject*> hit = ui::HitsAt(point);
    if (!hit.empty() && isForbidden(hit.front())) return;
    ui::Press(point);
    World::Step();
    ui::Release();
  }
};
