// For tools/balance: plays each day and each park as a clumsy, an ordinary and a good player, then plays
// whole careers, and prints how long each took. Each run is a separate process with its own seed.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <future>
#include <iostream>
#include <map>
#include <thread>

#include "app/career_bot.h"
#include "app/day_bot.h"
#include "app/finger.h"
#include "app/stick_bot.h"
#include "app/types.h"
#include "engine/engine.h"
#include "engine/host/desktop_adverts.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_handler.h"
#include "level/dinosaur_park/spec_level_behaviour.h"
#include "level/game_manager.h"
#include "level/layer_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "sdk/adverts/ferrow_sdk_listener.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/saved_amount.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "state/scene_common.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "state/tables/staff_excel_config.h"

namespace {

enum Person { kClumsy, kOrdinary, kGood, kPersonCount };
constexpr HumanTraits kTraitsOf[] = {kClumsyPlayer, kOrdinaryPlayer, kGoodPlayer};
// The days played alone get fewer seeds. One day thus takes 3 * 8 + 8 + 5 = 37 runs.
constexpr int kSeeds = 8, kSeedsAlone = 5;
constexpr int kDays = 32, kParks = 5, kCareerDays = 110, kPurseDays = 12;
constexpr float kLongestSeconds = 600;
constexpr int kMaxTries = 1000;   // frames in which the finish button must react
constexpr float kSkillAt = 0.4f;  // the share of the work after which the player uses a skill
constexpr int kFirstParkDay = 18;

// The days from which a player who follows the story has a companion, a dog and better clothes.
constexpr int kCompanionFrom = 5, kDogFrom = 8;
struct Clothes {
  int fromDay;
  int skin;
  ESkinPart part;
};
constexpr Clothes kWardrobe[] = {{9, 11107, ESkinPart::头部},    // load +2 %
                                 {9, 11307, ESkinPart::裤子},    // speed +2 %
                                 {17, 11110, ESkinPart::头部},   // load +5 %
                                 {25, 11112, ESkinPart::头部},   // load +10 %
                                 {30, 11310, ESkinPart::裤子}};  // speed +5 %

// All that a child process is told about its game. The parent writes it out with Arguments(),
// main() parses it back, and Table groups results by the same text.
struct Run {
  std::string what;  // "day", "park" or "career"
  int number;        // the day or park; for a career, the days between adverts
  int person = kOrdinary;
  int seed = 0;
  bool isAlone = false;
  bool isWhole = false;  // works until 100 %, not just until the finish button

  // main() reads these six words.
  std::string Arguments() const {
    // The flags go out as 1 or 0 because main() passes each word after the first through
    // std::stoi. Day 17 with the good player and seed 3 gives "day 17 2 3 0 0".
    return Concat(what, " ", number, " ", person, " ", seed, " ", isAlone ? 1 : 0, " ", isWhole ? 1 : 0);
  }
};

// The line that a run of a day or park prints. Table reads its words in the same order.
struct Result {
  void Print() const {
    // step comes last because a park leaves it empty: the first four words still land in their
    // fields, and step stays empty in Table as well.
    std::cout << seconds << " " << hasWon << " " << hasChallenge << " " << clock << " " << step << "\n";
  }

  float seconds = -1;
  bool hasWon = false, hasChallenge = false;
  int clock = 0;  // the time limit in seconds; 0 if there is none
  std::string step;
};

// One engine on a fresh temporary folder, so that processes running side by side share no saves
// and each game starts without earlier progress.
class Game {
 public:
  explicit Game(int seed) {
    std::string pattern = std::filesystem::temp_directory_path() / "greenhold-balance-XXXXXX";
    folder_ = mkdtemp(pattern.data());
    game_.emplace(engine::Settings{.dataFolder = folder_, .types = GameTypes()});
    engine::Host::SetApplication(std::make_unique<engine::DesktopAdverts>(FerrowSDKListener::kObjectName));
    Random::Seed(seed);
  }
  // The engine ends first; in the other order it would shut down with its data folder already
  // gone.
  ~Game() {
    game_.reset();
    std::filesystem::remove_all(folder_);
  }
  void Frame() { game_->GameFrame(engine::kLongestGameFrame); }

 private:
  std::filesystem::path folder_;
  std::optional<engine::Engine> game_;
};

// Hero and Step follow PlayManager::instance without a check, so call them only once EnterLevel
// has returned.
Src_PlayerControl& Hero() { return *PlayManager::instance->player; }
BaseStepClass& Step() { return *PlayManager::instance->currentStepClass; }

// Gives the player what the story would have brought by this day. The petList is saved before
// SceneCommon::Init and the companion unlocked after it, the same order as in WorkingDay of the
// level benchmark. Playing alone leaves out both, but keeps the clothes and the skill item.
void Prepare(int day, bool isAlone) {
  if (!isAlone && day >= kDogFrom) engine::Saves::Player().Set("petList", std::vector{101});
  SceneCommon::Init();
  if (!isAlone && day >= kCompanionFrom) StaffSaveData::UnlockRoleFriends(1);
  GameData::SetCurrLevel(day);
  // The pieces go on in the order of the list, so a better one for the same part must stand after
  // the weaker one. On day 25 the head gets 11107, then 11110, then 11112.
  for (const Clothes& piece : kWardrobe) {
    if (day >= piece.fromDay) EquipmentManager::Instance()->EquipmenetSkin(0, piece.skin, piece.part);
  }
  ItemDataSystem::AddStackableItem(static_cast<int>(ESkillBuffType::属性提升), 1);
}

// Sets the flag before the load, then runs frames until PlayManager exists and the game has
// started. None of this time is counted, since WorkUntil begins only afterwards.
void EnterLevel(Game& game) {
  MainGameScene::mayStartAlone = true;
  engine::LoadScene("GameScene");
  while (!PlayManager::instance || !GameManager::gameStart()) {
    game.Frame();
  }
}

// Returns the seconds from the player's first step on, or a negative number if it took too long.
float WorkUntil(Game& game, const Run& run, const std::function<bool()>& done) {
  Ref<StickBot> stick;
  bool hasUsedSkill = false;
  float seconds = 0;
  // The limit covers all frames, while seconds grows only once beginWork is set. A level in which
  // the work never begins therefore still ends here, with -1.
  for (int frame = 0; frame * engine::kLongestGameFrame < kLongestSeconds; ++frame) {
    game.Frame();
    // The bot that steers joins only once metRoomMaster is set, and gets its traits from the run
    // right away.
    if (!stick && Hero().metRoomMaster) {
      stick = Hero().Add<StickBot>();
      stick->person = kTraitsOf[run.person];
    }
    if (Hero().beginWork) seconds += engine::kLongestGameFrame;
    if (frame % 15 == 0) DayBot::ClosePopUp();
    if (Step().progress > kSkillAt && !hasUsedSkill) {
      hasUsedSkill = true;
      DayBot::UseSkill();
    }
    if (done()) return seconds;
  }
  return -1;
}

void PlayDay(const Run& run) {
  Game game(run.seed);
  Prepare(run.number, run.isAlone);
  EnterLevel(game);
  const float seconds = WorkUntil(game, run, [&] {
    return run.isWhole ? Step().IsMainBarProgress100()
                       : PlayManager::instance->gameUI->btn_quickFinish->IsActive();
  });
  const GameTaskHandler* tasks = LaunchComs::GetCom<GameTaskHandler>();
  const bool hasChallenge = tasks && tasks->gameTaskLaunchCom;
  // Taps again on each frame until the step reports isQuickFinish, closing pop-ups first as they
  // may be in the way, and gives up after kMaxTries frames. A whole run never taps.
  for (int tries = 0; tries < kMaxTries && !run.isWhole && !Step().isQuickFinish; ++tries) {
    DayBot::ClosePopUp();
    Finger::Tap("btn_quickFinish");
    game.Frame();
  }
  // Gives the finish 100 frames to take effect before needSendToMeta is read below.
  for (int frame = 0; frame < 100; ++frame) game.Frame();
  // task_time is in minutes: 3 becomes a clock of 180 seconds, and 0 stays 0, which means no
  // clock.
  Result{.seconds = seconds,
         .hasWon = hasChallenge && tasks->needSendToMeta,
         .hasChallenge = hasChallenge,
         .clock = (*GameData::currentConfLevel)->task_time * 60,
         .step = (*GameData::currentConfLevel)->step}
      .Print();
}

// Each park is played with the belongings of day 18. The order level is raised step by step until
// it reaches run.number, and s_canEnter is set before the scene loads.
void PlayPark(const Run& run) {
  Game game(run.seed);
  Prepare(kFirstParkDay, run.isAlone);
  StaffSaveData::UnlockSpecialOrder();
  while (StaffSaveData::SpecialOrderLevel() < run.number) StaffSaveData::SpecialOrderLevelIncrease();
  SpecLevelHandle::s_canEnter = true;
  EnterLevel(game);
  // A percentage turned into a share, to compare it with progress: 80 becomes 0.8.
  const float wanted = SpecLevelHandle::activityLevelConfigData().gift_3_progress * 0.01f;
  const float seconds = WorkUntil(game, run, [&] {
    auto* clock = LayerManager::Instance()->SceneLayer->Get<SpecLevelBehaviour>();
    if (clock) clock->_timeCD = 100;  // so that it never runs out
    return Step().progress >= wanted;
  });
  Result{.seconds = seconds}.Print();
}

// Tasks that unlock a feature or a new house, and the last one before the table's final row, "coming soon".
bool IsMilestone(const 任务表_Entity& task) {
  return !task.system_unlock.empty() || StaffTaskData::KindOf(task.id) == StaffTaskTypeEnum::购买新房屋 ||
         StaffTaskData::Row(task.next).next == 0;
}

// Follows the chain of tasks from the first one to the first house purchase. An id of 0 ends the
// chain, and without such a task the price is 0.
uint64_t NextHousePrice() {
  for (int id = StaffTaskData::GetFirstTaskId(); id != 0; id = StaffTaskData::Row(id).next) {
    if (StaffTaskData::KindOf(id) == StaffTaskTypeEnum::购买新房屋) return StaffTaskData::Row(id).value;
  }
  return 0;
}

// Prints lines that the class Career reads.
void PlayCareer(const Run& run) {
  Game game(run.seed);
  MainGameScene::mayStartAlone = true;
  engine::LoadScene("LoadingScene");
  DayBot* player = DayBot::Begin(kCareerDays);
  player->advertEvery = run.number;
  player->career = player->Add<CareerBot>();
  bool isOver = false;
  player->career->onTask = [&](int id) {
    const 任务表_Entity& task = StaffTaskData::Row(id);
    // Ends the career at the task before the table's last row. Its line is still printed, since
    // IsMilestone tests the same condition.
    isOver = StaffTaskData::Row(task.next).next == 0;
    // The id and the name are joined without a space because Career reads them as one word. A
    // space inside a name would shift everything that follows.
    if (IsMilestone(task))
      std::cout << "task " << GameData::CurrLevel() - 1 << " " << id << task.name << "\n";
  };
  uint64_t nextPrice = 0;
  while (!player->HasEnded() && !isOver) {
    // Remembered from before the frame, so that a purse line appears once each time the stage
    // turns to Work, not on every frame of it.
    const DayBot::Stage before = player->stage();
    game.Frame();
    const Ref<StaffManager> home = StaffManager::Instance();
    if (home && home->curStaffScene) {
      const StaffFurnitureNode* offer = CareerBot::NextOffer();
      // Taken while the house is shown and kept until the player leaves for work. If nothing is on
      // offer, the next house is the goal. Until the house has been seen, the price stays 0.
      nextPrice = offer ? ParseAmount(offer->FurnitureData().unlockAll_cost) : NextHousePrice();
    }
    if (player->stage() == DayBot::Stage::Work && before != player->stage())
      std::cout << "purse " << GameData::CurrLevel() << " " << GameData::CurrGold() << " " << nextPrice
                << "\n";
  }
}

// Plays a run in a separate process, so that runs can use all cores. Empty if it fails.
std::string Answer(const std::string& program, const Run& run) {
  // Grows until the child closes its end of the pipe. A failed popen and a child that ends with an
  // error both lead to the message, whose arguments replay the same game by hand.
  std::string answer;
  FILE* pipe = popen(Concat(program, " ", run.Arguments(), " 2>/dev/null").c_str(), "r");
  for (int letter = pipe ? std::fgetc(pipe) : EOF; letter != EOF; letter = std::fgetc(pipe))
    answer += static_cast<char>(letter);
  if (pipe && pclose(pipe) == 0) return answer;
  std::cerr << "A game has failed. To see why: build-play/greenhold_balance " + run.Arguments() + "\n";
  return {};
}

// The number of parallel runs: JOBS, or the number of cores.
unsigned Jobs() {
  const char* wanted = std::getenv("JOBS");
  // atoi turns a word that is not a number into 0, and hardware_concurrency may return 0 too; both
  // become one job.
  return std::max(wanted ? std::atoi(wanted) : static_cast<int>(std::thread::hardware_concurrency()), 1);
}

// Plays all runs, and returns what each of them printed, in the same order. Ends the program if one fails.
std::vector<std::string> Ask(const std::string& program, const std::vector<Run>& runs) {
  // Has its full size from the start, so each thread writes only to the elements whose index it
  // drew from next, and needs no lock.
  std::vector<std::string> answers(runs.size());
  std::atomic<size_t> next = 0;
  std::vector<std::jthread> hands;
  for (unsigned i = 0; i < Jobs(); ++i) {
    hands.emplace_back([&] {
      for (size_t run = next++; run < runs.size(); run = next++) {
        answers[run] = Answer(program, runs[run]);
        if (answers[run].empty()) next = runs.size();  // a failure: no other run begins
      }
    });
  }
  hands.clear();  // waits for the threads to end
  if (std::ranges::count(answers, "") > 0) std::exit(EXIT_FAILURE);
  return answers;
}

// Plays all runs when constructed and groups the results by everything but the seed. The lookups
// use at(), which throws for a run that was not measured, so build runs with the same helpers for
// measuring and printing.
class Table {
 public:
  Table(const std::string& program, const std::vector<Run>& runs) {
    const std::vector<std::string> answers = Ask(program, runs);
    for (size_t i = 0; i < runs.size(); ++i) {
      Result result;
      std::istringstream(answers[i]) >> result.seconds >> result.hasWon >> result.hasChallenge >>
          result.clock >> result.step;
      results_[Key(runs[i])].push_back(result);
    }
  }
  std::string Median(const Run& run) const {
    const float seconds = MedianSeconds(run);
    return seconds < 0 ? "stuck" : Concat(RoundToInt(seconds));
  }
  // The median of each kind of player, in seconds: "35 / 32 / 30"
  std::string OfEach(Run run) const {
    std::string text;
    for (run.person = 0; run.person < kPersonCount; ++run.person)
      text += (run.person > 0 ? " / " : "") + Median(run);
    return text;
  }
  std::string Won(Run run) const {
    std::string text;
    for (run.person = 0; run.person < kPersonCount; ++run.person) {
      const std::vector<Result>& results = results_.at(Key(run));
      if (results.front().hasChallenge)
        text += Concat(std::ranges::count(results, true, &Result::hasWon), " ");
    }
    return text;
  }
  const std::string& KindOfWork(const Run& run) const { return results_.at(Key(run)).front().step; }
  std::string LeftOnClock(const Run& run) const {
    const int clock = results_.at(Key(run)).front().clock;
    // A median of 90 seconds on a clock of 120 leaves 100 - 75 = 25 %.
    return clock > 0 ? Concat(RoundToInt(100 - 100 * MedianSeconds(run) / clock), " %") : "";
  }

 private:
  // Sorting puts the -1 of a stuck run first, so a single stuck seed marks the whole group. Of 8
  // times this takes index 4, the fifth smallest; of 5 times index 2, the middle one.
  float MedianSeconds(const Run& run) const {  // negative if a run got stuck
    std::vector<float> seconds;
    for (const Result& result : results_.at(Key(run))) seconds.push_back(result.seconds);
    std::ranges::sort(seconds);
    return seconds.front() < 0 ? -1 : seconds[seconds.size() / 2];
  }
  static std::string Key(Run run) {
    run.seed = 0;
    return run.Arguments();
  }
  std::map<std::string, std::vector<Result>> results_;
};

void Repeat(std::vector<Run>& runs, Run run, int seeds) {
  for (run.seed = 1; run.seed <= seeds; ++run.seed) runs.push_back(run);
}

Run Day(int day, int person = kOrdinary) { return {.what = "day", .number = day, .person = person}; }
Run WholeDay(int day) { return {.what = "day", .number = day, .isWhole = true}; }
Run DayAlone(int day) { return {.what = "day", .number = day, .isAlone = true}; }
Run Park(int park, int person = kOrdinary) { return {.what = "park", .number = park, .person = person}; }

void MeasureDays(const std::string& program, int first, int last) {
  std::vector<Run> runs;
  for (int day = first; day <= last; ++day) {
    for (int person = 0; person < kPersonCount; ++person) Repeat(runs, Day(day, person), kSeeds);
    Repeat(runs, WholeDay(day), kSeeds);
    Repeat(runs, DayAlone(day), kSeedsAlone);
  }
  const Table table(program, runs);
  std::cout
      << "Days: seconds of work until the finish button, as clumsy / ordinary / good, then the ordinary "
         "player to 100 % and\nwithout helpers; challenges won of "
      << kSeeds << ", and how much time a good player has left on days with a clock.\n\n"
      << "| day | until the button | 100 % | alone | won | left |\n|---|---|---|---|---|---|\n";
  for (int day = first; day <= last; ++day) {
    std::cout << "| " << day << " " << table.KindOfWork(Day(day)) << " | " << table.OfEach(Day(day)) << " | "
              << table.Median(WholeDay(day)) << " | " << table.Median(DayAlone(day)) << " | "
              << table.Won(Day(day)) << " | " << table.LeftOnClock(Day(day, kGood)) << " |" << std::endl;
  }
}

void MeasureParks(const std::string& program) {
  std::vector<Run> runs;
  for (int park = 1; park <= kParks; ++park) {
    for (int person = 0; person < kPersonCount; ++person) Repeat(runs, Park(park, person), kSeeds);
  }
  const Table table(program, runs);
  std::cout << "\nParks: seconds until the third gift, as clumsy / ordinary / good.\n\n| park | seconds "
               "|\n|---|---|\n";
  for (int park = 1; park <= kParks; ++park)
    std::cout << "| " << park << " | " << table.OfEach(Park(park)) << " |" << std::endl;
}

struct Career {
  std::vector<std::pair<std::string, int>> milestones;  // tasks, and the days on which they were done
  struct Purse {
    int day = 0;
    uint64_t gold = 0, nextPrice = 0;
  };
  std::vector<Purse> mornings;  // one for each time the player goes to work

  // A line starts with its kind and a day; "task" is followed by one word, the other kind by two
  // amounts. So "purse 4 300 500" adds day 4 with 300 gold and a next price of 500.
  explicit Career(const std::string& answer) {
    std::istringstream lines(answer);
    std::string kind;
    int day = 0;
    while (lines >> kind >> day) {
      if (kind == "task") {
        std::string task;
        lines >> task;
        milestones.emplace_back(task, day);
      } else {
        Purse& purse = mornings.emplace_back();
        purse.day = day;
        lines >> purse.gold >> purse.nextPrice;
      }
    }
  }
};

void MeasureCareers(const std::string& program) {
  const std::pair<int, std::string_view> adverts[] = {
      {3, "every third day"}, {kCareerDays, "never"}, {1, "every day"}};
  std::vector<Run> runs;
  for (const auto& [every, name] : adverts) runs.push_back({.what = "career", .number = every});
  std::vector<Career> careers;
  for (const std::string& answer : Ask(program, runs)) careers.emplace_back(answer);

  std::string head = "|";
  for (const auto& [every, name] : adverts) head += Concat(" ", name, " |");
  std::cout << "\nCareers: the day on which each task was done, by how often the player watches an "
               "advert.\n\n| task "
            << head << "\n|---|---|---|---|\n";
  // Row i holds the i-th milestone of each career under the first career's name for it, so all
  // careers must meet the milestones in the same order. One that has fewer shows a dash.
  for (size_t i = 0; i < careers.front().milestones.size(); ++i) {
    std::cout << "| " << careers.front().milestones[i].first << " |";
    for (const Career& career : careers) {
      const bool isDone = i < career.milestones.size();
      std::cout << " " << (isDone ? Concat(career.milestones[i].second) : "-") << " |";
    }
    std::cout << "\n";
  }
  std::cout << "\nPurse: gold left when the player goes to work, and the next price.\n\n| day " << head
            << "\n|---|---|---|---|\n";
  for (int i = 0; i < kPurseDays; ++i) {
    std::cout << "| " << i + 1 << " |";
    for (const Career& career : careers) {
      if (i >= std::ssize(career.mornings)) continue;
      const Career::Purse& purse = career.mornings[i];
      std::cout << " " << purse.gold << " of " << purse.nextPrice << " |";
    }
    std::cout << std::endl;
  }
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  // A shell starts the children, and there /proc/self would mean the shell, so the path names this
  // process by its number.
  const std::string program = Concat("/proc/", getpid(), "/exe");  // a path that needs no quotes in a shell
  // Six words mean a child that plays a single game and prints its result. Any other count makes
  // this the parent, which measures.
  if (words.size() == 6) {
    const auto number = [&](int word) { return std::stoi(words[word]); };
    const Run run{.what = words[0],
                  .number = number(1),
                  .person = number(2),
                  .seed = number(3),
                  .isAlone = number(4) > 0,
                  .isWhole = number(5) > 0};
    if (run.what == "day") {
      PlayDay(run);
    } else if (run.what == "park") {
      PlayPark(run);
    } else {
      PlayCareer(run);
    }
    return 0;
  }
  // No words measure everything and one word measures one part, while "days 17" measures just day
  // 17.
  const auto wants = [&](std::string_view part) { return words.empty() || words.front() == part; };
  const int day = words.size() == 2 ? std::stoi(words[1]) : 0;
  if (wants("days")) MeasureDays(program, day > 0 ? day : 1, day > 0 ? day : kDays);
  if (wants("parks")) MeasureParks(program);
  if (wants("careers")) MeasureCareers(program);
}
