import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Preferences } from "../../platform/Preferences.ts";

/** Plays music while the user does other things. Not built yet: it plays nothing. */
export class MusicPlayerController extends ChangeNotifier {
  static readonly shared = new MusicPlayerController();

  /** Loads the saved playlist. */
  initialize(_preferences: Preferences): void {}
}
