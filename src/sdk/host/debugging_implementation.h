/*
 * Answers the host interface locally. Init passes the object to a static coroutine that fills the
 * state held by the base class, while the queries about following, desktop, favourites and sidebar
 * return finished tasks that hold true. Code that awaits such a query therefore goes on without a
 * real delay and takes its positive branch. Orb keeps one object of this class in its per-run
 * state and sends its calls there.
 */
#pragma once

#include "sdk/host/abstract_implementation.h"

namespace Cloudmere::Impl::Debugging {

// The host that Orb uses. It needs no server, and most of its functions only write a log line.
class Implementation : public AbstractImplementation {
 public:
  // The routine holds a plain pointer to this object across its waits, so the object must not be
  // destroyed before the routine has finished.
  Routine Init() override { return StartUp(this); }
  Routine Login(bool forceLogin) override;
  void Share(std::string_view templateId, std::string_view title, std::string_view desc,
             std::string_view imageUrl, std::string_view query, Action onSuccess, Action onFail) override;

  void StartRecording() override;
  void StopRecording() override;
  void ShareRecording(Action onSuccess, Action onFail) override;
  void ShowGameClubButton(int left, int top, int width, int height) override;
  void HideGameClubButton() override;
  Task<> SetLeaderboardScore(int score, std::string_view name) override;
  void ShowLeaderboard(const engine::Asset* texture, int x, int y, int width, int height) override;
  void HideLeaderboard() override;
  void FollowOfficialAccount(Action onSuccess, Action onFail) override;
  Task<bool> HasFollowedOfficialAccount() override { return Task<bool>::Done(true); }
  void AddToDesktop(Action onSuccess, Action onFail) override;
  // True from the start, even if AddToDesktop was never called, so the game sees itself as already
  // added. HasAddedToFavorite does the same.
  Task<bool> HasAddedToDesktop() override { return Task<bool>::Done(true); }
  void AddToFavorite(Action onSuccess, Action onFail) override;
  Task<bool> HasAddedToFavorite() override { return Task<bool>::Done(true); }
  void NavigateToSideBar() override;
  // Code for the sidebar can run with this host, although NavigateToSideBar only writes a log
  // line.
  Task<bool> IsSideBarUsable() override { return Task<bool>::Done(true); }
  void ShowToast(std::string_view message) override;
  void ShowLoading(std::string_view title, bool mask) override;
  void HideLoading() override;
  void PullBack(float delay) override;
  void VibrateShort() override;
  void VibrateLong() override;
  void ShowKeyboard(std::string_view defaultValue, double maxLength, std::string_view confirmType,
                    Action onSuccess, Action onFail) override;
  void HideKeyboard(Action onSuccess, Action onFail) override;
  void OnKeyboardComplete(TextAction onSuccess) override;
  void CheckSession(Action onSuccess, Action onFail) override;
  void RequirePrivacyAuthorize(Action onSuccess, Action onFail) override;

 private:
  // Running it a second time would run the open id event again; Orb::Init keeps that from
  // happening by returning early.
  static Routine StartUp(Implementation* host);
};

}  // namespace Cloudmere::Impl::Debugging
