// Plays every day and park as a clumsy, an ordinary and a good player would, and whole careers, and prints
// how long it all took: tools/balance. Each run is a process of its own, with a seed.
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <future>
#include <iostream>
#include <map>
#include <thread>

#include "app/career_player.h"
#include "app/day_player.h"
#include "app/stick_player.h"
#include "app/types.h"
#include "engine/engine.h"
#include "engine/host/desktop_adverts.h"
#include "engine/interface/pointer.h"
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
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "state/scene_common.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

namespace {

// Clumsy, ordinary, good.
constexpr Person kPersonOf[] = {kClumsyPlayer, kOrdinaryPlayer, kGoodPlayer};
constexpr int kSeeds = 8, kSeedsAlone = 5;
constexpr int kDays = 32, kParks = 5, kCareerDays = 110;
constexpr float kLongestSeconds = 600;
constexpr int kMostTries = 1000;  // frames, to press the finish button
constexpr float kSkillAt = 0.4f;  // of the work
constexpr int kFirstParkDay = 18;

// What a player of the shipped story has by then.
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

struct Run {
  std::string what;  // "day", "park" or "career"
  int number;        // of the day or park; of a career, after how many days he watches an advert
  int person = 1;
  int seed = 0;
  bool isAlone = false;
  bool isWhole = false;  // until 100 % instead of the finish button

  std::string Arguments() const {
    return Concat(what, " ", number, " ", person, " ", seed, " ", isAlone, " ", isWhole);
  }
};

class Game {
 public:
  explicit Game(int seed) {
    std::string pattern = std::filesystem::temp_directory_path() / "greenhold-balance-XXXXXX";
    folder_ = mkdtemp(pattern.data());
    game_.emplace(engine::Settings{.dataFolder = folder_, .types = GameTypes()});
    engine::Host::SetApplication(std::make_unique<engine::DesktopAdverts>(FerrowSDKListener::kObjectName));
    Random::Seed(seed);
  }
  ~Game() {
    game_.reset();
    std::filesystem::remove_all(folder_);
  }
  void Frame() { game_->GameFrame(engine::kLongestGameFrame); }

 private:
  std::filesystem::path folder_;
  std::optional<engine::Engine> game_;
};

Src_PlayerControl& Hero() { return *PlayManager::instance->player; }
BaseStepClass& Step() { return *PlayManager::instance->currentStepClass; }

void Prepare(int day, bool isAlone) {
  if (!isAlone && day >= kDogFrom) engine::Saves::Player().Set("petList", std::vector{101});
  SceneCommon::Init();
  if (!isAlone && day >= kCompanionFrom) StaffSaveData::UnlockRoleFriends(1);
  GameData::SetCurrLevel(day);
  for (const Clothes& piece : kWardrobe) {
    if (day >= piece.fromDay) EquipmentManager::Instance()->EquipmenetSkin(0, piece.skin, piece.part);
  }
  ItemDataSystem::AddStackableItem(static_cast<int>(ESkillBuffType::属性提升), 1);
}

void EnterLevel(Game& game) {
  MainGameScene::mayStartAlone = true;
  engine::LoadScene("GameScene");
  while (!PlayManager::instance || !GameManager::gameStart()) {
    game.Frame();
  }
}

void UseSkill() {
  SceneObject* skill = engine::FindControl("skills/skill");
  if (!skill || skill->NeedChild("dim")->IsActiveSelf()) return;
  StickPlayer::LetGo();
  engine::FeedTap(skill);
}

// Gives the seconds from his first step on, below zero when he didn't get there.
float WorkUntil(Game& game, const Run& run, const std::function<bool()>& done) {
  Ref<StickPlayer> stick;
  bool hasUsedSkill = false;
  float seconds = 0;
  for (int frame = 0; seconds < kLongestSeconds; ++frame) {
    game.Frame();
    if (!stick && Hero().metRoomMaster) {
      stick = Hero().Add<StickPlayer>();
      stick->person = kPersonOf[run.person];
    }
    if (Hero().beginWork) seconds += engine::kLongestGameFrame;
    if (frame % 15 == 0 && !DayPlayer::ClosePopUp()) engine::FeedTap(engine::FindControl("btn_next"));
    if (Step().progress > kSkillAt && !std::exchange(hasUsedSkill, true)) UseSkill();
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
  for (int tries = 0; tries < kMostTries && !run.isWhole && !Step().isQuickFinish; ++tries) {
    DayPlayer::ClosePopUp();
    StickPlayer::LetGo();
    engine::FeedTap(engine::FindControl("btn_quickFinish"));
    game.Frame();
  }
  for (int frame = 0; frame < 100; ++frame) game.Frame();
  std::cout << seconds << " " << (hasChallenge && tasks->needSendToMeta) << " " << hasChallenge << "\n";
}

void PlayPark(const Run& run) {
  Game game(run.seed);
  Prepare(kFirstParkDay, run.isAlone);
  StaffSaveData::UnlockSpecialOrder();
  while (StaffSaveData::SpecialOrderLevel() < run.number) StaffSaveData::SpecialOrderLevelIncrease();
  SpecLevelHandle::s_canEnter = true;
  EnterLevel(game);
  const float wanted = SpecLevelHandle::activityLevelConfigData().gift_3_progress * 0.01f;
  std::cout << WorkUntil(game, run, [&] {
    auto* clock = LayerManager::Instance()->SceneLayer->Get<SpecLevelBehaviour>();
    if (clock) clock->_timeCD = 100;  // to see how long it takes
    return Step().progress >= wanted;
  }) << " 0 0\n";
}

void PlayCareer(const Run& run) {
  Game game(run.seed);
  MainGameScene::mayStartAlone = true;
  engine::LoadScene("LoadingScene");
  DayPlayer* player = DayPlayer::Begin(kCareerDays);
  player->advertEvery = run.number;
  player->career = player->Add<CareerPlayer>();
  player->career->onTask = [](int task) {
    const 任务表_Entity& row = StaffTaskData::Row(task);
    std::cout << GameData::CurrLevel() << " " << task << " " << row.name << "\n";
  };
  while (!player->HasEnded() && StaffTaskData::CompletedTaskList().size() < 29) game.Frame();
}

// A run in a process of its own, so that as many go side by side as there are cores.
std::string Answer(const std::string& program, const Run& run) {
  std::string answer;
  FILE* pipe = popen(Concat(program, " ", run.Arguments(), " 2>/dev/null").c_str(), "r");
  for (int letter; pipe && (letter = std::fgetc(pipe)) != EOF;) answer += static_cast<char>(letter);
  if (pipe) pclose(pipe);
  return answer;
}

struct Result {
  float seconds = -1;
  bool hasWon = false, hasChallenge = false;
};

// The answers to all runs, in their order.
std::vector<std::string> Ask(const std::string& program, const std::vector<Run>& runs) {
  std::vector<std::string> answers(runs.size());
  std::atomic<size_t> next = 0;
  std::vector<std::jthread> hands;
  for (unsigned i = 0; i < std::max(std::thread::hardware_concurrency(), 1u); ++i) {
    hands.emplace_back([&] {
      for (size_t run; (run = next++) < runs.size();) answers[run] = Answer(program, runs[run]);
    });
  }
  return hands.clear(), answers;
}

class Table {
 public:
  Table(const std::string& program, const std::vector<Run>& runs) {
    const std::vector<std::string> answers = Ask(program, runs);
    for (size_t i = 0; i < runs.size(); ++i) {
      Result result;
      std::istringstream(answers[i]) >> result.seconds >> result.hasWon >> result.hasChallenge;
      results_[Key(runs[i])].push_back(result);
    }
  }
  std::string Median(const Run& run) const {
    std::vector<float> seconds;
    for (const Result& result : results_.at(Key(run))) seconds.push_back(result.seconds);
    std::ranges::sort(seconds);
    return seconds.front() < 0 ? "stuck" : Concat(RoundToInt(seconds[seconds.size() / 2]));
  }
  std::string Won(const Run& run) const {
    const std::vector<Result>& results = results_.at(Key(run));
    return results.front().hasChallenge ? Concat(std::ranges::count(results, true, &Result::hasWon)) : "";
  }

 private:
  static std::string Key(Run run) {
    run.seed = 0;
    return run.Arguments();
  }
  std::map<std::string, std::vector<Result>> results_;
};

void Repeat(std::vector<Run>& runs, Run run, int seeds) {
  for (run.seed = 1; run.seed <= seeds; ++run.seed) runs.push_back(run);
}

void MeasureDays(const std::string& program, int first, int last) {
  std::vector<Run> runs;
  for (int day = first; day <= last; ++day) {
    for (int person = 0; person < 3; ++person) Repeat(runs, {"day", day, person}, kSeeds);
    Repeat(runs, {"day", day, 1, 0, false, true}, kSeeds);
    Repeat(runs, {"day", day, 1, 0, true, false}, kSeedsAlone);
  }
  const Table table(program, runs);
  std::cout << "Seconds of work until the finish button; challenges won of " << kSeeds << "\n"
            << "day  clumsy ordinary good   to 100 %   alone   won\n";
  for (int day = first; day <= last; ++day) {
    std::cout << day;
    for (int person = 0; person < 3; ++person) std::cout << "\t" << table.Median({"day", day, person});
    std::cout << "\t" << table.Median({"day", day, 1, 0, false, true}) << "\t"
              << table.Median({"day", day, 1, 0, true, false}) << "\t";
    for (int person = 0; person < 3; ++person) std::cout << table.Won({"day", day, person}) << " ";
    std::cout << std::endl;
  }
}

void MeasureParks(const std::string& program) {
  std::vector<Run> runs;
  for (int park = 1; park <= kParks; ++park) {
    for (int person = 0; person < 3; ++person) Repeat(runs, {"park", park, person}, kSeeds);
  }
  const Table table(program, runs);
  std::cout << "\nSeconds until a park's third gift\npark  clumsy ordinary good\n";
  for (int park = 1; park <= kParks; ++park) {
    std::cout << park;
    for (int person = 0; person < 3; ++person) std::cout << "\t" << table.Median({"park", park, person});
    std::cout << std::endl;
  }
}

void MeasureCareers(const std::string& program) {
  const int adverts[] = {3, kCareerDays, 1};
  std::vector<Run> runs;
  for (const int every : adverts) runs.push_back({"career", every});
  const std::vector<std::string> answers = Ask(program, runs);
  for (size_t i = 0; i < runs.size(); ++i) {
    std::cout << "\nThe day on which each task was done, with an advert every " << adverts[i] << " days\n"
              << answers[i];
  }
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  const std::string program = std::filesystem::read_symlink("/proc/self/exe");
  if (words.size() == 6) {
    const auto number = [&](int word) { return std::stoi(words[word]); };
    const Run run{words[0], number(1), number(2), number(3), number(4) > 0, number(5) > 0};
    run.what == "day" ? PlayDay(run) : run.what == "park" ? PlayPark(run) : PlayCareer(run);
    return 0;
  }
  const auto wants = [&](std::string_view part) { return words.empty() || words.front() == part; };
  const int day = words.size() == 2 ? std::stoi(words[1]) : 0;
  if (wants("days")) MeasureDays(program, day > 0 ? day : 1, day > 0 ? day : kDays);
  if (wants("parks")) MeasureParks(program);
  if (wants("careers")) MeasureCareers(program);
}
