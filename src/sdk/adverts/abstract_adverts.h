#pragma once

#include <string>

#include "sdk/handler_list.h"

// The base classes for the adverts of a network, one for each kind of advert. The network sets the state; IAA
// sets the callbacks.
namespace Cloudmere::IAA::Impl {

class AbstractAd {
 public:
  virtual ~AbstractAd() = default;
  virtual void Show() = 0;

  std::string AdUnitId;
  bool IsLoaded = false;
  bool IsError = false;
};

class AbstractRewardedVideoAd : public AbstractAd {
 public:
  virtual void Load() = 0;
  virtual void Destroy() = 0;

  double LastLoadTime = 0;  // real seconds since launch
  std::function<void(bool isEnded)> onClose;
  std::function<void(int code)> onError;
};

class AbstractInterstitialAd : public AbstractAd {
 public:
  virtual void Load() = 0;

  bool IsLoading = false;
  double LastLoadTime = 0;
  Action onClose, onError;
};

class AbstractBannerAd : public AbstractAd {
 public:
  virtual void Hide() = 0;

  bool IsVisible = false;
  int Height = 130;  // in advert units, see IAA::ScreenWidth
  Action onClose;
};

class AbstractCustomAd : public AbstractAd {
 public:
  virtual void Hide() = 0;

  Action onClose;
};

}  // namespace Cloudmere::IAA::Impl
