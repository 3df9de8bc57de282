import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import { findAddress } from "./findAddress.ts";
import type { MapPoint } from "./TileMap.tsx";

const pauseMs = 650;

/** The location in the middle of a map, and what it is called. */
export class LocationPickerState extends ChangeNotifier {
  address = "";
  isLoading = false;
  hasFailed = false;
  private readonly asking = new LatestRun();

  constructor(
    private point: MapPoint,
    /** Undefined where nobody may be asked for the address. */
    private readonly services: Parameters<typeof findAddress>[2] | undefined,
  ) {
    super();
  }

  get center(): MapPoint {
    return this.point;
  }

  /** The map moves: its middle is looked up once it rests. */
  move(center: MapPoint): void {
    this.point = center;
    this.asking.after(pauseMs, () => this.findAddress());
  }

  /** The map was put there. */
  jump(center: MapPoint): void {
    this.point = center;
    void this.findAddress();
  }

  async findAddress(): Promise<void> {
    const { services } = this;
    if (services) await this.asking.begin((isLatest) => this.ask(services, isLatest));
  }

  private async ask(services: Parameters<typeof findAddress>[2], isLatest: () => boolean): Promise<void> {
    this.isLoading = true;
    this.notifyListeners();
    const language = currentLocalization.value.tag;
    const found = await findAddress(this.point, language, services).then(
      (address = "") => ({ address, hasFailed: false }),
      () => ({ address: "", hasFailed: true }),
    );
    if (!isLatest()) return;
    Object.assign(this, found, { isLoading: false });
    this.notifyListeners();
  }

  override dispose(): void {
    this.asking.cancel();
    super.dispose();
  }
}
