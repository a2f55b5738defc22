#pragma once
#include <string>

namespace ladle::zeph::inline logging {

struct LoggerSettings {
  bool useFileLogger = true;  // otherwise all goes to the console alone
  std::string fileName = "zeph", fileType = ".log";
  int maxEntryCount = 10;        // so many waiting lines are written at once
  int autoSaveInterval = 10000;  // and fewer after so many milliseconds
  int maxArchiveFiles = 5;
  bool consoleOutput = false;
  bool isProduction = false;
  // The mail that brings the archive
  std::string senderEmailAdress, recevierEmail, emailSubject, emailBody;
};

struct LoggerConfig : LoggerSettings {
  static constexpr const char* archivePath = "archive/";
  std::string path;  // the game's data folder, with a slash at the end
};

}  // namespace ladle::zeph::inline logging
