// Everything a phone's services would do for the game: account, cloud slots, rewarded ads, a store,
// leaderboards, analytics. This machine answers by itself, with files in the private folder.
// Answers come on a later frame, in real time, also in a pause. Tests script them.
#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What was bought. The store keeps all of it with the order, so whenever it confirms the payment,
// the game learns from the order alone what to deliver, and to whom.
struct StoreOrder {
  std::string goods;     // the product
  std::string activity;  // of a limited offer, which has its own price
  std::string account;   // whose game paid for it; empty: of whoever plays
  std::string brings;    // what the product's name does not tell, in the game's own words
  float price = 0;       // when it was asked for; 0: an older game did not write it down
};

// Where a player's copy lies in the cloud.
struct CloudSlot {
  std::string name;
  std::string account;  // each has its own copy under that name; empty: one for all
  std::string token;    // of his login; a cloud on a server answers nobody without one
  // Whether a copy found there belongs to this player. None: any does.
  std::function<bool(const std::string& copy)> isOwn = {};
};

class OutsideServices {
 public:
  // Asks the player in a service's place, with a popup or a dialog. Calls back once, true for yes.
  using Ask = std::function<void(const std::string& subject, std::function<void(bool)>)>;

  // Receives the answers to the calls below, each as a named message with a text.
  std::function<void(const std::string& message, const std::string& text)> listener;

  // How services answer in a test or tool. In the window the player decides, by `showAd`,
  // `askToBuy` and `askToLink`.
  bool adReady = true, adWatched = true, buys = true, links = true;
  float delay = 0.1f;  // real seconds before each answer
  // Other texts for messages; none: the message never comes.
  std::map<std::string, std::optional<std::string>> replies;
  Ask showAd, askToLink;
  std::function<void(const std::string& goods, const std::string& activity,
                     std::function<void(bool)>)>
      askToBuy;
  std::function<void(const std::string& board, const std::vector<int64_t>& best)> showBoard;
  std::function<void()> closeBoard;
  std::map<std::string, std::string> pastOrders;  // of the account, see SdkHolder::PurchaseReturn

  void LogIn();        // "loginGame"
  void SocialLogIn();  // "loginUseFacebookDidComplete", with this machine's user as the account
  void SaveSlot(const CloudSlot& slot, std::string_view text);  // "saveGame"
  // "loadGame". A copy that cannot be read counts as none and is kept under another name.
  void LoadSlot(const CloudSlot& slot);
  static bool IsCloudOnline();  // on a server, which many players share
  void ShowAd();  // "rewardedVideoAdShouldReward" when it was watched, then "onRewardedVideoClosed"

  // 1 bought, 2 not. `deliver` tells whether the goods arrived; until then the order is unfinished.
  using Deliver = std::function<bool(int code, const std::string& order)>;
  void Buy(const StoreOrder& order, Deliver deliver);
  // Asks for each paid order whose goods never arrived whether they do now. Those still to be
  // answered are not among them.
  void FinishOrders(const std::function<bool(const StoreOrder&)>& deliver);
  // Orders as an older game wrote them: from now on they are this account's.
  void TakeOverOrders(const std::string& orders, const std::string& account);

  void Report(std::string_view event, const std::map<std::string, std::string>& labels = {});
  std::vector<std::string> Reported() const;  // one JSON line for each event, ad and purchase

  void SubmitScore(const std::string& board, int64_t score);  // a player's best counts
  void ShowBoard(const std::string& board);
  std::vector<int64_t> Scores(const std::string& board) const;  // best first

 private:
  void LoadFromServer(const CloudSlot& slot, std::vector<std::string> names);
  void Reply(const std::string& message, const std::string& text);
};

OutsideServices& Services();
void ResetServices();  // a fresh one, for tests
