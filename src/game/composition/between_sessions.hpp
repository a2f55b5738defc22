#pragma once
#include "kernel/forward.hpp"

namespace ladle {

/// The project outlives its sessions, but each one must begin as in a program that has just been started: after a pause
/// of some minutes, a fatal error or a change of accounts too. Whatever a session changes in what stays is set back in
/// one of two ways. What each start sets anyway, such as language, version and remote configuration, needs neither.
///
/// Here, before each session, when nothing of an older one is left:
///
///   the clock's pace, volumes and what they fade to, the world that registries answer for, bundles and the data's
///   release, all that belonged to an account that was deleted
///
/// By themselves, as soon as the end of the session begins, since that would wait for them or run into them. Search for
/// OnReloadSession and SessionReloadStarted:
///
///   CrashUI           the dialog with an old error
///   LoadingUISystem   a loading screen that was still up
///   UserDataAccess    questions to the cloud that are under way
///   FacebookAccess, SignInWithAppleManager   a login that waits for the player
///   ReleaseServerInfoFetcher   the list of releases, which is read once a session
///
/// What stays on purpose is the player's: his preferences, the saves that the disk has refused and whether he has been
/// told (LocalDataHandlers, SaveTrouble), who is signed in, and what the store owes him.
void PrepareProject(Container& project);

}  // namespace ladle
