import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { Reader } from "../base/Reader.ts";
import { reportError } from "../base/reportError.ts";
import type { Account } from "../models/Account.ts";
import { addMembers, type NotAdded } from "../people/addMembers.ts";
import { deleteTemporary } from "../platform/deleteTemporary.ts";
import { Unfinished } from "../tdlib/Unfinished.ts";

interface NewChatForm {
  readonly title: string;
  readonly description: string;
  /** The path of a picture. */
  readonly photo?: string;
  /** Who will belong to it from the start. */
  readonly userIds?: readonly number[];
}

export interface CreatedChat {
  readonly chatId: number;
  readonly title: string;
  /** Why it has no photo. */
  readonly photoRefusal?: unknown;
  readonly notAdded: readonly NotAdded[];
}

const emptyForm: NewChatForm = { title: "", description: "" };

const unfinishedChat = Unfinished.kind(
  "newChat",
  Reader.fields<NewChatForm>({
    title: Reader.text,
    description: Reader.text,
    photo: Reader.optional(Reader.text),
    userIds: Reader.optional(Reader.list(Reader.number)),
  }),
);

/**
 * The group or channel that the user is about to make. What they typed stays until it exists, wherever they go
 * meanwhile, and there is never more than one under way.
 */
export class NewChat extends ChangeNotifier {
  isBusy = false;
  private readonly kept: Unfinished<NewChatForm>;

  constructor(
    private readonly account: Pick<Account, "td" | "people">,
    private readonly isChannel: boolean,
  ) {
    super();
    this.kept = unfinishedChat(account.td, isChannel ? "channel" : "group");
  }

  get form(): NewChatForm {
    return this.kept.content ?? emptyForm;
  }

  /** There is something that could be lost. */
  get isBegun(): boolean {
    const { title, description, photo, userIds = [] } = this.form;
    return (title + description).trim() !== "" || photo !== undefined || userIds.length > 0;
  }

  change(change: Partial<NewChatForm>): void {
    this.kept.keep({ ...this.form, ...change });
    this.notifyListeners();
  }

  discard(): void {
    const { photo } = this.form;
    this.clear();
    if (photo) void deleteTemporary(photo).catch(reportError);
  }

  /** Undefined when it is being made already. Fails when it can't be; whatever else fails is told in the result. */
  async create(title: string, userIds: readonly number[] = []): Promise<CreatedChat | undefined> {
    if (this.isBusy) return undefined;
    const { description, photo } = this.form;
    this.setBusy(true);
    try {
      const { id: chatId } = await this.account.td.query({
        "@type": "createNewSupergroupChat",
        title,
        is_channel: this.isChannel,
        description: description.trim(),
      });
      const [photoRefusal, notAdded] = await Promise.all([
        this.setPhoto(chatId, photo),
        this.add(chatId, userIds),
      ]);
      this.clear();
      return { chatId, title, photoRefusal, notAdded };
    } finally {
      this.setBusy(false);
    }
  }

  private clear(): void {
    this.kept.keep(undefined);
    this.notifyListeners();
  }

  private setBusy(isBusy: boolean): void {
    this.isBusy = isBusy;
    this.notifyListeners();
  }

  private async setPhoto(chatId: number, path: string | undefined): Promise<unknown> {
    if (path === undefined) return undefined;
    const photo = {
      "@type": "inputChatPhotoStatic",
      photo: { "@type": "inputFileLocal", path },
    } as const;
    return this.account.td.query({ "@type": "setChatPhoto", chat_id: chatId, photo }).then(
      () => undefined,
      (refusal) => refusal,
    );
  }

  private async add(chatId: number, userIds: readonly number[]): Promise<readonly NotAdded[]> {
    return addMembers(this.account, chatId, userIds).catch((refusal) =>
      userIds.map((userId) => ({ userId, needsPremium: false, refusal })),
    );
  }
}
