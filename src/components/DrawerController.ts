import { ChangeNotifier } from "../base/ChangeNotifier.ts";

/** Whether the side drawer is open. */
export class DrawerController extends ChangeNotifier {
  private opened = false;

  get isOpen(): boolean {
    return this.opened;
  }

  open(): void {
    this.opened = true;
    this.notifyListeners();
  }

  close(): void {
    this.opened = false;
    this.notifyListeners();
  }
}
