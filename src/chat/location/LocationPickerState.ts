import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import { findAddress } from "./findAddress.ts";
import type { MapPoint } from "./TileMap.tsx";

const pauseMs = 650;

/** The location in the middle of a map, and what it is called. */
export class LocationPickerState extends ChangeNotifier {
  address = "";
  isLoading = false;
  hasFailed = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Only the latest answer counts. */
  private request = 0;

  constructor(
    private point: MapPoint,
    private readonly services: Parameters<typeof findAddress>[2],
  ) {
    super();
  }

  get center(): MapPoint {
    return this.point;
  }

  /** The map moves: its middle is looked up once it rests. */
  move(center: MapPoint): void {
    this.point = center;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.findAddress(), pauseMs);
  }

  /** The map was put there. */
  jump(center: MapPoint): void {
    this.point = center;
    void this.findAddress();
  }

  async findAddress(): Promise<void> {
    clearTimeout(this.timer);
    const request = ++this.request;
    this.isLoading = true;
    this.notifyListeners();
    const language = currentLocalization.value.tag;
    const found = await findAddress(this.point, language, this.services).then(
      (address = "") => ({ address, hasFailed: false }),
      () => ({ address: "", hasFailed: true }),
    );
    if (request !== this.request) return;
    Object.assign(this, found, { isLoading: false });
    this.notifyListeners();
  }

  override dispose(): void {
    clearTimeout(this.timer);
    super.dispose();
  }
}
