/*
 * Plays the part of a person in the house, in two rhythms. Act decides: a covered Play button
 * sends it to LookAtScreen, and a free one to the errand at the front of the queue, which Pursue
 * carries out bit by bit. OnFrame moves the thumb towards the goal that was decided on, or aside
 * while he strays. Time in Act is counted and not measured, so its caller must keep to one call
 * per kGlanceSeconds.
 */
#include "app/home_player.h"

#include "app/career_player.h"
#include "app/story_player.h"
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

using Errand = HomePlayer::Errand;

constexpr float kGlanceSeconds = 0.3f;
constexpr float kMostSecondsForAnErrand = 40;
constexpr float kSecondsToFindIt = 2;
constexpr float kStraySeconds = 0.8f;
constexpr float kStrollSeconds = 12;
constexpr float kThere = 1;
constexpr int kMostCuriosity = 2;
constexpr int kMostWishes = 4;
constexpr float kFidgets = 0.05f;  // of his glances at a screen that he is not done with

constexpr std::string_view kPlay = "btnPlay";

// What opens it, and what he looks for in there.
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
// Needs the hub and its roleLogic; Act and OnFrame look for the hub before anything here asks for
// the position.
Vec3 PlayerAt() { return Hub()->roleLogic->Object()->Position(); }

bool IsIn(std::string_view name) { return engine::FindControl(name); }

// Of several cards he takes any.
SceneObject* WayOn() {
  if (SceneObject* next = StoryPlayer::NextTap()) return next;
  for (const std::string_view name : {"btn_select", "btn_money"}) {
    if (!IsIn(name)) continue;
    SceneObject* card = engine::FindControl(Concat("card", Random::Range(1, 4), "/", name));
    return card ? card : engine::FindControl(name);
  }
  return Hand::WayOut(Hand::Window::Any);
}

SceneObject* AnyControl(std::string_view name = "") {
  std::vector<SceneObject*> controls = Hand::ControlsInReach();
  std::erase_if(controls, [&](const SceneObject* control) {
    return control->name == kPlay || control->Get<StaffClickEventPenetration>() ||
           (!name.empty() && control->name != name);
  });
  return controls.empty() ? nullptr : controls[Random::Range(0, static_cast<int>(controls.size()))];
}

}  // namespace

bool HomePlayer::Act(bool hasTime) {
  if (!Hub() || !Hub()->curStaffScene) return false;
  // The exchange clears the flag even if no errand had begun. An errand interrupted by the trip is
  // over, while one that has used no time yet stays in the queue.
  if (std::exchange(wasOut_, false) && errandSeconds_ > 0) EndErrand();
  if (!IsIn(kPlay) || StoryPlayer::WantsAttention()) {
    goal_.reset();
    LookAtScreen();
    return true;
  }
  if (std::exchange(wasAway_, false)) {
    ++deeds_;
    seen_.clear();
    if (!errands.empty() && errands.front() != Errand::Furnish) EndErrand();
  }
  while (hasTime && !errands.empty() && !StaffStoryManager::IsPlaying()) {
    errandSeconds_ += kGlanceSeconds;
    // The time is checked before Pursue, so an errand past its limit gets no further action. At
    // 0.3 a glance, 133 glances make 39.9 seconds, and the next one ends it.
    if (errandSeconds_ < kMostSecondsForAnErrand && Pursue(errands.front())) return true;
    if (!isDone_ && errandSeconds_ < kSecondsToFindIt) return true;
    EndErrand();
  }
  goal_.reset();
  return false;
}

// Needs an errand in the queue. Without tag_, the next Furnish looks for a new tag and may stray
// from it once more.
void HomePlayer::EndErrand() {
  errands.pop_front();
  errandSeconds_ = 0;
  goal_.reset();
  tag_ = nullptr;
  isDone_ = false;
  ++deeds_;
}

// Before whatever lies over the house

void HomePlayer::LookAtScreen() {
  // Only the first glance at a covered house sets these, so they hold for the whole time until
  // Play is free again, even if one window follows another. The draw gives 0, 1 or 2 random taps.
  if (!std::exchange(wasAway_, true)) {
    curiosity_ = Random::Range(0, kMostCuriosity + 1);
    wishes_ = kMostWishes;
  }
  SceneObject* way = WayOn();
  if (!way && !AnyControl()) return;  // there is only something to watch
  // The question mark stands for a screen with buttons but no known way on. He then takes
  // kSecondsToFindIt before trying one: 2 seconds fall to 0.2 after six glances, and the seventh
  // taps.
  std::string sees = way ? way->name : "?";
  if (const Ref<StaffView_Dialog> bubble = StaffView_Dialog::Shown()) sees += bubble->_text->GetText();
  // The exchange stores the new sight and hands back the old one to compare. In a story every
  // change also counts as a deed, so a long conversation shows progress although no window closes.
  if (std::exchange(seen_, sees) != sees) {
    looksFor_ = way ? Random::Range(0.f, person.leavesOpen) : kSecondsToFindIt;
    deeds_ += StaffStoryManager::IsPlaying();
  }
  if ((looksFor_ -= kGlanceSeconds) > 0) {
    if (Random::Value() < kFidgets) Stray(kGlanceSeconds);
    return;
  }
  if (StaffStoryManager::IsPlaying()) {
    Hand::Tap(way);
    return;
  }
  // The count falls only if a wanted button is there. Below zero the wish is passed over, and he
  // turns to random buttons or the way out; with no way out, random taps go on even after
  // curiosity_ is used up.
  if (SceneObject* wish = Wish(); wish && --wishes_ >= 0) {
    Hand::Tap(wish);
  } else if (curiosity_ > 0 || !way) {
    --curiosity_;
    Hand::Tap(AnyControl());
  } else {
    Hand::Tap(way);
  }
}

// One after the other, as a house is chosen before one travels there.
SceneObject* HomePlayer::Wish() const {
  const Plan plan = errands.empty() ? Plan() : PlanOf(errands.front());
  const size_t count = plan.wants.size();
  for (size_t i = 0; i < count; ++i) {
    // The taps already spent shift the start. For Houses, the first search begins at clickMask and
    // the second at ButtonGO, and either falls back on the other name if its own is not in reach.
    if (SceneObject* control = AnyControl(plan.wants[(i + kMostWishes - wishes_) % count])) return control;
  }
  return nullptr;
}

void HomePlayer::Stray(float seconds) {
  // Whatever is drawn is brought to length one, so (0.3, 0.4) becomes (0.6, 0.8), and only the
  // direction is left to chance.
  strayWay_ = Normalise(Vec2(Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f)));
  straySeconds_ = seconds;
}

// Errands

bool HomePlayer::Pursue(Errand errand) {
  if (errand == Errand::Furnish) return Furnish();
  if (errand == Errand::Stroll) return Stroll();
  if (errand == Errand::LookAround) {
    const bool hasTapped = std::exchange(isDone_, true);
    return !hasTapped && Hand::Tap(AnyControl());  // it may open nothing
  }
  if (errand == Errand::Box) {
    // With several boxes the last one in the dictionary becomes the goal. With none the goal stays
    // empty, and Act gives the errand up after kSecondsToFindIt.
    for (const auto& [pack, box] : StaffGiftManager::Instance()->giftObjDic) {
      if (box) goal_ = box->Object()->Position();
    }
    return goal_.has_value();
  }
  if (errand == Errand::Mailbox) {
    const SceneObject* mailbox = Hub()->curStaffScene->MailBoxTrans;
    const auto* letter = mailbox ? mailbox->GetInChildren<StaffUI_SpecialOrderButton>() : nullptr;
    if (!letter) return false;
    GoAndTap(Hand::PointOnSign(letter->unlock_obj->IsActive() ? letter->unlock_obj : letter->countdown_obj),
             mailbox->Position());
    return true;
  }
  // any_of stops at the first name for which Tap returns true, so btnHouseTask is tried only when
  // btnTask fails.
  return std::ranges::any_of(PlanOf(errand).opens, [](std::string_view name) { return Hand::Tap(name); });
}

bool HomePlayer::Stroll() {
  if (!goal_) {
    const auto& rooms = Hub()->curStaffScene->rooms;
    const StaffRoom* room = rooms[Random::Range(0, static_cast<int>(rooms.size()))];
    const auto& groups = room->StaffFurnitureNodes();
    goal_ = groups[Random::Range(0, static_cast<int>(groups.size()))]->UI3DBuyTrans->Position();
  }
  // Being stuck counts as done too, once kStrollSeconds have passed. Since isDone_ is then set,
  // Act moves on without waiting.
  isDone_ = errandSeconds_ > kStrollSeconds || Length(Flat(*goal_ - PlayerAt())) < kThere;
  return !isDone_;
}

bool HomePlayer::Furnish() {
  if (*CurrencyTools::targetGoldCount != GameData::CurrGold()) {  // he is paying
    if (!std::exchange(hasStrayed_, true)) Stray(kStraySeconds);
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
  // An empty purse is looked at only after the payment has settled. Returning false without
  // isDone_ lets Act wait a little in a young errand, but ends an older one at once.
  if (!tag_ || GameData::CurrGold() == 0) return false;
  GoAndTap(CareerPlayer::PointOnTag(*tag_), tag_->UI3DBuyTrans->Position());
  return true;
}

// He comes to a stand first.
void HomePlayer::GoAndTap(std::optional<Vec2> sign, Vec3 place) {
  if (!sign) {
    goal_ = place;
  } else if (goal_) {
    goal_.reset();
  } else {
    Hand::TapAt(*sign);
  }
}

// Among those that he can pay, if there are any.
StaffFurnitureNode* HomePlayer::NearestTag() {
  StaffFurnitureNode* nearest = nullptr;
  const auto rank = [](const StaffFurnitureNode* group) {
    // Cost comes before distance: (false, 9) is less than (true, 2), so he walks past a near tag
    // that he can't pay. If he can pay none, the nearest is left. On a tie the first one found
    // stays.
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

void HomePlayer::OnFrame() {
  wasOut_ |= !Hub();
  if (!Hub() || !Hub()->curStaffScene || !Hand::MayPush()) return;
  Vec2 way{};
  // Straying goes before the goal without erasing it, so he returns to his walk when the time is
  // up.
  if (straySeconds_ > 0) {
    straySeconds_ -= Time::Frame();
    way = strayWay_;
  } else if (goal_) {
    way = Hand::WayTo(PlayerAt(), *goal_);
  }
  way = thumb_.Follow(person, way);
  if (way != Vec2(0) && person.grabsAnywhere) Hand::GrabAnywhere();
  Hand::Push(way, person.pace);
}
