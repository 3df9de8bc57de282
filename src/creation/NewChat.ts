import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Account } from "../models/Account.ts";
import { addMembers, type NotAdded } from "../people/addMembers.ts";

interface NewChatForm {
  readonly title: string;
  readonly description: string;
  /** The path of a picture. */
  readonly photo?: string;
}

export interface CreatedChat {
  readonly chatId: number;
  readonly title: string;
  /** Why it has no photo. */
  readonly photoRefusal?: unknown;
  readonly notAdded: readonly NotAdded[];
}

const emptyForm: NewChatForm = { title: "", description: "" };

/**
 * The group or channel that the user is about to make. What they typed stays until it exists, wherever they go
 * meanwhile, and there is never more than one under way.
 */
export class NewChat extends ChangeNotifier {
  form = emptyForm;
  isBusy = false;

  constructor(
    private readonly account: Pick<Account, "td" | "people">,
    private readonly isChannel: boolean,
  ) {
    super();
  }

  change(change: Partial<NewChatForm>): void {
    this.form = { ...this.form, ...change };
    this.notifyListeners();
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
      this.form = emptyForm;
      return { chatId, title, photoRefusal, notAdded };
    } finally {
      this.setBusy(false);
    }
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
