// A manager that remembers: one record, one enciphered file of its own, one entry in the cloud
// save. Derived classes say what a fresh record is, which one is sound, and how an old one is
// completed.
#pragma once
#include <string>

#include "game/foundation/saves/RepairRecord.h"
#include "game/foundation/saves/WriteReadDJsonData.h"

// Unknown keys are ignored, so that the text of another manager would read as a fresh record.
bool HasKeyOf(const std::string& json, const TypeInfo& type);
template <class Record>
bool IsTextOf(const std::string& json) {
  Record probe;
  return FromJson(json, probe) && HasKeyOf(json, TypeOf<Record>());
}

class ProfileManager : public Component {  // what the cloud save and a reset need of each
 public:
  virtual const char* File() const = 0;
  virtual bool IsRecord(const std::string& _str) const = 0;  // may LoadingData have it?
  // From the cloud; a text that is no record changes nothing.
  virtual void LoadingData(const std::string& _str) = 0;
  virtual void SaveData(bool bReset) = 0;  // true: begins anew first
  std::string GetData() const {            // the file's plain text; empty without one
    return WriteReadDJsonData::_instance->LoadJsonFromFile(File()).value_or("");
  }
};

template <class Record>
class SavingManager : public ProfileManager {
 public:
  // Call it in the .cpp: where it is inline, every file compiles all of this.
  explicit SavingManager(const char* file) : file_(file) {}
  Record _save_data;  // copies of it share its lists and maps; see Containers.h

  void LoadingData() {
    if (LoadRecord(file_, _save_data)) {
      Settle(false);
    } else {
      StartAnew();
      Write();  // from now on a file that is missing was lost
    }
    Debug(Class().name, "LoadData");
  }
  const char* File() const override { return file_; }
  bool IsRecord(const std::string& _str) const override { return IsTextOf<Record>(_str); }
  void LoadingData(const std::string& _str) override {
    std::string error;
    if (!FromJson(_str, _save_data, Nulls::Ignored, &error))
      return Error(Class().name, "the cloud text is no record: {}", error);
    Settle(true);
    Debug(Class().name, "LoadOnlineData");
    Write();
  }
  void SaveData(bool bReset) override {
    if (bReset) {
      unknown_.clear();
      _save_data = {};
      StartAnew();
    }
    Write();
  }

 protected:
  void Write() const { SaveRecord(file_, WithUnknown(_save_data, unknown_)); }
  virtual void StartAnew() {}  // there is no file, or the profile was reset: fills the fresh record
  // The record was read. First takes out what no table has and puts numbers back into their range,
  // then adds what is new.
  virtual void Repair() {}
  virtual void Complete(bool fromCloud) {}
  Unknown<Record> unknown_;  // for Repair

 private:
  void Settle(bool fromCloud) {
    if (RepairRecord(file_, _save_data, unknown_, [this] { Repair(); })) Write();
    Complete(fromCloud);
  }
  const char* file_;
};
