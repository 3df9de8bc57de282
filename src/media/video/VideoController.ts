import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { VideoSplitSession } from "./VideoSplitSession.ts";

/** What plays in one place of the program. A video that comes while another plays takes its place. */
export class VideoController extends ChangeNotifier {
  private current: VideoSplitSession | null = null;

  get session(): VideoSplitSession | null {
    return this.current;
  }

  play(session: VideoSplitSession): void {
    this.current = session;
    this.notifyListeners();
  }

  close(): void {
    if (!this.current) return;
    this.current = null;
    this.notifyListeners();
  }
}
