/*
 * Keeps a simulated player busy in the house. Act is the slow half: it counts kGlanceSeconds for
 * each look, answers whatever covers the Play button, and otherwise works through the queue of
 * errands from the front. OnFrame is the fast half, which turns the goal or stray direction that
 * Act has left behind into a push of the thumb. In return it sets wasOut_, from which Act learns
 * that the house was gone for a while.
 */
#include "app/home_bot.h"

#include "app/career_bot.h"
#include "app/story_bot.h"
#include "engine/interface/pointer.h"
#include "engine/interface/text.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/people/staff_role_logic.h"
#include "staff/shop/staff_gift_manager.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/stories/staff_view_dialog.h"
#include "staff/views/staff_ui_special_order_button.h"
#include "state/save/game_data.h"
#include "views/currency_tools.h"

namespace {

using Errand = HomeBot::Errand;

constexpr float kGlanceSeconds = 0.3f;
constexpr float kMaxErrandSeconds = 40;
constexpr float kSecondsToFindIt = 2;
constexpr float kStraySeconds = 0.8f;
constexpr float kStrollSeconds = 12;
constexpr float kArrivalDistance = 1;
constexpr int kMaxCuriosity = 2;
constexpr int kMaxWishes = 4;
constexpr float kFidgets = 0.05f;  // chance of walking about, each time the bot looks at an open window

constexpr std::string_view kPlay = "btnPlay";

// The buttons that open a window, and those to press inside it.
struct Plan {
  std::vector<std::string_view> opens, wants;
};
Plan PlanOf(Errand errand) {
  switch (errand) {
    case Errand::TaskBook:
      return {{"btnTask", "btnHouseTask"}, {"collect", "buy"}};
    case Errand::Houses:
      return {{"houseSwitchBtn"}, {"clickMask", "ButtonGO"}};
    case Errand::Mailbox:
      return {{}, {"start"}};
    default:
      return {};
  }
}

StaffManager* Hub() { return StaffManager::Instance(); }
Vec3 PlayerAt() { return Hub()->roleLogic->Object()->Position(); }

bool IsInReach(std::string_view name) { return engine::FindControl(name); }

// The button to tap next: one that a story needs, one on a random card, or one that closes the window.
SceneObject* WayOn() {
  if (SceneObject* next = StoryBot::NextTap()) return next;
  for (const std::string_view name : {"btn_select", "btn_money"}) {
    if (!IsInReach(name)) continue;
    // Range leaves out its upper end, so this draws card1, card2 or card3. If that card lacks the
    // button, the plain name still finds one.
    SceneObject* card = engine::FindControl(Concat("card", Random::Range(1, 4), "/", name));
    return card ? card : engine::FindControl(name);
  }
  return Finger::CloseButton(Finger::Window::Any);
}

SceneObject* RandomControl(std::string_view name = "") {
  std::vector<SceneObject*> controls = Finger::ControlsInReach();
  // Play is dropped whatever `name` says, so no random tap can press it. An empty `name` lets the
  // other buttons through.
  std::erase_if(controls, [&](const SceneObject* control) {
    return control->name == kPlay || control->Get<StaffClickEventPenetration>() ||
           (!name.empty() && control->name != name);
  });
  return controls.empty() ? nullptr : controls[Random::Range(0, static_cast<int>(controls.size()))];
}

}  // namespace

bool HomeBot::Act(bool hasTime) {
  if (!Hub() || !Hub()->curStaffScene) return false;
  // The time is above zero only once the front errand has been pursued, so one that was still
  // waiting survives the trip.
  if (wasOut_ && errandSeconds_ > 0) EndErrand();
  wasOut_ = false;
  if (!IsInReach(kPlay) || StoryBot::WantsAttention()) {
    goal_.reset();
    LookAtScreen();
    return true;
  }
  // The window has gone, and its errand with it. Furnish stays, as it has its own test for being
  // done. Clearing seen_ gives the next window a fresh looking time even if its button has the
  // same name.
  if (wasCovered_) {
    wasCovered_ = false;
    ++doneCount_;
    seen_.clear();
    if (!errands.empty() && errands.front() != Errand::Furnish) EndErrand();
  }
  // Each round charges one glance to the front errand. One that fails without being done keeps its
  // place for a while, in case its button appears late: six glances make 1.8 seconds and it stays,
  // the seventh makes 2.1 and it goes. A done errand goes at once, and the next one starts in the
  // same call.
  while (hasTime && !errands.empty() && !StaffStoryManager::IsPlaying()) {
    errandSeconds_ += kGlanceSeconds;
    if (errandSeconds_ < kMaxErrandSeconds && Pursue(errands.front())) return true;
    if (!isDone_ && errandSeconds_ < kSecondsToFindIt) return true;
    EndErrand();
  }
  goal_.reset();
  return false;
}

void HomeBot::EndErrand() {
  errands.pop_front();
  errandSeconds_ = 0;
  goal_.reset();
  tag_ = nullptr;
  isDone_ = false;
  ++doneCount_;
}

// While a window covers the house

void HomeBot::LookAtScreen() {
  if (!wasCovered_) {
    wasCovered_ = true;
    curiosity_ = Random::Range(0, kMaxCuriosity + 1);
    wishes_ = kMaxWishes;
  }
  SceneObject* next = WayOn();
  if (!next && !RandomControl()) return;  // nothing to tap, only to watch
  std::string sees = next ? next->name : "?";
  if (const Ref<StaffView_Dialog> bubble = StaffView_Dialog::Shown()) sees += bubble->_text->GetText();
  // The wait restarts only when the button or the speech changes. With leavesOpen at 0 the tap
  // comes at this same glance; a draw of 1 second leaves 0.7, 0.4 and 0.1, and the fourth glance
  // taps. After that, an unchanged screen is tapped at every glance.
  if (sees != seen_) {
    seen_ = sees;
    looksFor_ = next ? Random::Range(0.f, person.leavesOpen) : kSecondsToFindIt;
    if (StaffStoryManager::IsPlaying()) ++doneCount_;
  }
  looksFor_ -= kGlanceSeconds;
  if (looksFor_ > 0) {
    if (Random::Value() < kFidgets) Stray(kGlanceSeconds);
    return;
  }
  if (StaffStoryManager::IsPlaying()) {
    Finger::Tap(next);
    return;
  }
  SceneObject* wish = Wish();
  // Lowered only after Wish has used it to choose where its search starts. When the four taps are
  // spent, random buttons follow while curiosity_ lasts, then the one that closes.
  if (wish) --wishes_;
  if (wish && wishes_ >= 0) {
    Finger::Tap(wish);
  } else if (curiosity_ > 0 || !next) {
    --curiosity_;
    Finger::Tap(RandomControl());
  } else {
    Finger::Tap(next);
  }
}

// Finds a button that the errand wants. After each tap, the search starts with the next one in the list,
// because the travel button only works once a house is chosen.
SceneObject* HomeBot::Wish() const {
  const Plan plan = errands.empty() ? Plan() : PlanOf(errands.front());
  const size_t count = plan.wants.size();
  for (size_t i = 0; i < count; ++i) {
    // With wishes_ at 4 the search starts at index 0, with 3 at index 1. The remainder wraps it
    // round, so one call tries each name once.
    if (SceneObject* control = RandomControl(plan.wants[(i + kMaxWishes - wishes_) % count])) return control;
  }
  return nullptr;
}

void HomeBot::Stray(float seconds) {
  strayWay_ = Normalise(Vec2(Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f)));
  straySeconds_ = seconds;
}

// Errands

bool HomeBot::Pursue(Errand errand) {
  if (errand == Errand::Furnish) return Furnish();
  if (errand == Errand::Stroll) return Stroll();
  if (errand == Errand::LookAround) {
    // Set before the tap, so that Act drops the errand at its next look, or at once if the tap
    // fails.
    const bool hasTapped = std::exchange(isDone_, true);
    return !hasTapped && Finger::Tap(RandomControl());  // one tap is enough, even if it opens nothing
  }
  if (errand == Errand::Box) {
    for (const auto& [pack, box] : StaffGiftManager::Instance()->giftObjDic) {
      if (box) goal_ = box->Object()->Position();
    }
    return goal_.has_value();
  }
  if (errand == Errand::Mailbox) {
    const SceneObject* mailbox = Hub()->curStaffScene->MailBoxTrans;
    const auto* letter = mailbox ? mailbox->GetInChildren<StaffUI_SpecialOrderButton>() : nullptr;
    if (!letter) return false;
    GoAndTap(Finger::PointOnSign(letter->unlock_obj->IsActive() ? letter->unlock_obj : letter->countdown_obj),
             mailbox->Position());
    return true;
  }
  return std::ranges::any_of(PlanOf(errand).opens, [](std::string_view name) { return Finger::Tap(name); });
}

bool HomeBot::Stroll() {
  if (!goal_) {
    const auto& rooms = Hub()->curStaffScene->rooms;
    const StaffRoom* room = rooms[Random::Range(0, static_cast<int>(rooms.size()))];
    const auto& groups = room->StaffFurnitureNodes();
    goal_ = groups[Random::Range(0, static_cast<int>(groups.size()))]->UI3DBuyTrans->Position();
  }
  isDone_ = errandSeconds_ > kStrollSeconds || Length(Flat(*goal_ - PlayerAt())) < kArrivalDistance;
  return !isDone_;
}

bool HomeBot::Furnish() {
  // This check has to come first: while the amounts differ, the tag is neither judged nor tapped
  // again. Straying once per tag interrupts the payment; afterwards the kept tag_ leads the bot
  // back to the same furniture.
  if (*CurrencyTools::targetGoldCount != GameData::CurrGold()) {  // still paying
    if (!hasStrayed_) Stray(kStraySeconds);
    hasStrayed_ = true;
    return true;
  }
  if (tag_ && tag_->GetPurchasedCount() > 0) {
    ++bought_;
    isDone_ = true;
    return false;
  }
  if (!tag_) {
    tag_ = NearestTag();
    hasStrayed_ = false;
  }
  if (!tag_ || GameData::CurrGold() == 0) return false;
  GoAndTap(CareerBot::PointOnTag(*tag_), tag_->UI3DBuyTrans->Position());
  return true;
}

// Walks towards `place` until the sign can be tapped, then stops, and taps it on the next call.
void HomeBot::GoAndTap(std::optional<Vec2> sign, Vec3 place) {
  // Three calls make the sequence: without a sign it walks, with a sign and a goal it drops the
  // goal, and only with a sign and no goal does it tap. Later calls repeat the tap until the
  // errand ends.
  if (!sign) {
    goal_ = place;
  } else if (goal_) {
    goal_.reset();
  } else {
    Finger::TapAt(*sign);
  }
}

// Prefers tags that the player can afford.
StaffFurnitureNode* HomeBot::NearestTag() {
  StaffFurnitureNode* nearest = nullptr;
  const auto rank = [](const StaffFurnitureNode* group) {
    // Pairs compare their first part first, and false sorts before true. An affordable tag at
    // distance 9 therefore beats one at distance 2 that costs too much; distance decides only
    // between equals.
    return std::pair(group->GetFirstUnBuyCost() > GameData::CurrGold(),
                     Distance(group->UI3DBuyTrans->Position(), PlayerAt()));
  };
  for (const StaffRoom* room : Hub()->curStaffScene->rooms) {
    for (StaffFurnitureNode* group : room->StaffFurnitureNodes()) {
      if (group->IsOffered() && (!nearest || rank(group) < rank(nearest))) nearest = group;
    }
  }
  return nearest;
}

void HomeBot::OnFrame() {
  // Has to stand before the early return, because the hub's absence is what it records. The flag
  // stays up until Act runs in a house again.
  wasOut_ |= !Hub();
  if (!Hub() || !Hub()->curStaffScene || !Finger::MayPush()) return;
  Vec2 direction{};
  if (straySeconds_ > 0) {
    straySeconds_ -= Time::FrameSeconds();
    direction = strayWay_;
  } else if (goal_) {
    direction = Finger::DirectionTo(PlayerAt(), *goal_);
  }
  direction = thumb_.Follow(person, direction);
  if (direction != Vec2(0) && person.grabsAnywhere) Finger::GrabAnywhere();
  Finger::Push(direction, person.pace);
}
