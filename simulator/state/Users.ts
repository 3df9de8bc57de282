import type * as td from "../../protocol/generated/td.ts";
import { refuse } from "../core/requests.ts";

/** What a user's page shows beyond the `user` record. */
export interface Profile {
  readonly bio?: string;
  readonly birthdate?: td.birthdate;
  readonly note?: string;
  /** Who may add them to groups, when that isn't everybody. */
  readonly invites?: "nobody" | "premium";
  readonly music?: td.audio;
  /** Of the user's business. */
  readonly address?: string;
  readonly commands?: readonly (readonly [command: string, description: string])[];
  /** Of a bot: what opens its mini app beside the input field. */
  readonly menu?: td.botMenuButton;
}

export class Users {
  private readonly byId = new Map<number, td.user>();
  private readonly profiles = new Map<number, Profile>();
  private readonly announced = new Set<number>();
  /** Those about whom the program was told everything. */
  readonly shownFull = new Set<number>();
  private readonly photoLists = new Map<number, readonly td.chatPhoto[]>();
  readonly blocked = new Set<number>();

  constructor(
    readonly me: number,
    private readonly emit: (update: td.Update) => void,
  ) {}

  get all(): Iterable<td.user> {
    return this.byId.values();
  }

  add(user: td.user, profile?: Profile): td.user {
    this.byId.set(user.id, user);
    if (profile) this.profiles.set(user.id, profile);
    return user;
  }

  find(id: number): td.user | undefined {
    return this.byId.get(id);
  }

  get(id: number): td.user {
    return this.byId.get(id) ?? refuse(400, "User not found");
  }

  profile(id: number): Profile {
    return this.profiles.get(id) ?? {};
  }

  setProfile(id: number, change: Profile): void {
    this.profiles.set(id, { ...this.profile(id), ...change });
  }

  /** The newest first. */
  photos(id: number): td.chatPhoto[] {
    return [...(this.photoLists.get(id) ?? [])];
  }

  setPhotos(id: number, photos: readonly td.chatPhoto[]): void {
    this.photoLists.set(id, photos);
  }

  name(id: number): string {
    const user = this.get(id);
    return user.last_name ? `${user.first_name} ${user.last_name}` : user.first_name;
  }

  announce(id: number): void {
    const user = this.byId.get(id);
    if (!user || this.announced.has(id)) return;
    this.announced.add(id);
    this.emit({ "@type": "updateUser", user });
  }

  change(id: number, change: Partial<td.user>): void {
    const user = { ...this.get(id), ...change };
    this.byId.set(id, user);
    if (!this.announced.has(id)) return;
    const onlyStatus = Object.keys(change).join() === "status";
    this.emit(
      onlyStatus
        ? { "@type": "updateUserStatus", user_id: id, status: user.status }
        : { "@type": "updateUser", user },
    );
  }

  forgetTold(): void {
    this.announced.clear();
    this.shownFull.clear();
  }
}
