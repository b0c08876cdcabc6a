// Stands in for the outside services in builds that have none: fixed answers, given at once.
// SdkHolder asks here when the build setting "standAloneServices" is on.
#pragma once
#include "game/services/SdkBase.h"

struct SdkEditor {
  static bool IsInUse();

  static void ClickAd(
      const std::string& placement,
      const std::function<void(int, const std::string&)>& callback);  // always watched
  static bool IsHaveAdFill() { return true; }
  static void BuyProductId(const SdkCallback& callback);  // always bought
  static void BuyProductIdActivity(const SdkCallback& callback);
  static void SaveToCloud(const SdkCallback& callback);    // always fails
  static void LoadFromCloud(const SdkCallback& callback);  // an empty slot
  static void FbLogin(const SdkCallback& callback);        // a test account
  static void ALogin(SdkCallback callback);                // a test user of the publisher's service
  static bool IsChannel();
};
