/*
 * Shows a searchable list of chats and people, and closes the page with the chosen one. The
 * model's lists, Saved Messages and the contacts are merged by pickerEntries and stripped of chats
 * that can't be written to before VirtualRows draws them. A tap or an opened row leads to pick,
 * which turns the entry into a chat, asks for a topic where one is needed and hands over a
 * ChatPickerResult. As long as there are no entries, NoChats tells whether to wait, retry or give
 * up.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { reportError } from "../../base/reportError.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { LoadingNote } from "../../components/labels/LoadingNote.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { RowSearch } from "../../components/rows/RowSearch.tsx";
import { useFirstOrder } from "../../components/rows/useFirstOrder.ts";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatPickerResult, Pages } from "../../navigation/Pages.ts";
import { useClosePage, usePageState } from "../../navigation/usePage.ts";
import { useContacts } from "../../people/useContacts.ts";
import { writingRights } from "../../people/writingRights.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import page from "../../theme/page.module.css";
import type { ChatListViewModel } from "../model/ChatListViewModel.ts";
import { chatDisplayTitle } from "../model/chatDisplayTitle.ts";
import { useStartedModel } from "../model/useStartedModel.ts";
import { ForwardOptionSwitches, type ForwardSwitches } from "./ForwardOptionSwitches.tsx";
import { PickerEntry, pickerEntries } from "./PickerEntry.ts";
import { PickerRow } from "./PickerRow.tsx";

const chatIdOf = ({ chatId }: ChatSummary) => chatId;
/**
 * A person without a chat goes by the user id. In TDLib the private chat with somebody has the
 * same id, so the row counts as the same one when that chat appears.
 */
const idOf = (entry: PickerEntry) => (entry.chat ? entry.chat.chatId : entry.contact.id);

/** Lets the user choose the chat that something is sent to. */
export function ChatPickerView({
  titleKey,
  showForwardOptions = false,
  chooseTopic,
}: Pages["chatPicker"]["input"]) {
  const { l10n } = useL10n();
  const close = useClosePage();
  const model = useStartedModel();
  const { store } = model;
  const contacts = useContacts();
  const [query, setQuery] = usePageState("query", "");
  const [options, setOptions] = usePageState<ForwardSwitches>("options", {
    removeCaption: false,
    sendCopy: false,
  });
  // Held in state rather than in a ref, so that the view renders again once the element exists and
  // VirtualRows gets it.
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const keys = useRef<RowKeys>(null);

  // The selector builds a new object at each call, so its three fields are compared instead of the
  // object itself.
  const { chats, archived, saved } = useSelector(
    model,
    () => ({ chats: model.chats, archived: model.archivedChats, saved: store.savedMessages }),
    shallowEqual,
  );
  const { people } = useAccount();
  const inList = useFirstOrder(chats, chatIdOf);
  const inArchive = useFirstOrder(archived, chatIdOf);
  const found = useMemo(() => {
    const all = pickerEntries([...inList, ...inArchive], saved, contacts, query, people);
    // A person without a chat stays in, as there is no chat to check yet; pick checks it once it
    // is open.
    return all.filter(({ chat }) => !chat || !writingRights(people, chat.chatId).hurdle);
  }, [inList, inArchive, saved, contacts, query, people]);
  const inPlace = useFirstOrder(found, idOf, query);

  useEffect(() => {
    store.openSavedMessages().catch(reportError);
  }, [store]);
  // Spaces alone are no search, so "  " neither loads everything nor switches to the order kept
  // for a query.
  const isSearching = query.trim() !== "";
  const entries = isSearching ? inPlace : found;
  // Depends on whether there is a search, not on its words: typing on doesn't start the loading
  // again, while emptying the field or leaving the page makes isWanted false.
  useEffect(() => {
    if (!isSearching) return;
    // A chat far down the list must be found too.
    let isWanted = true;
    void store.loadAll("main", () => isWanted).then(() => store.loadAll("archive", () => isWanted));
    return () => {
      isWanted = false;
    };
  }, [store, isSearching]);

  const pick = async ({ chat: known, contact }: PickerEntry) => {
    try {
      const chosen = known ?? (await store.openPrivateChat(contact.id));
      if (!chosen) return;
      // The list stays as it was, but the user may have lost the right to write there.
      const { hurdle } = writingRights(people, chosen.chatId);
      if (hurdle) {
        showToast(hurdle);
        return;
      }
      // Undefined when the chat isn't viewed as topics or the caller gave no chooseTopic. Then
      // topicId is undefined too, but the page closes with the chat all the same.
      const askTopic = chosen.viewAsTopics ? chooseTopic : undefined;
      const topicId = await askTopic?.(chosen.chatId);
      // Whoever looked for the topic in vain may choose another chat.
      if (askTopic && topicId === undefined) return;
      // The result bears the title that the row showed, such as Saved Messages in place of the
      // user's own name.
      const chat = { ...chosen, title: chatDisplayTitle(chosen) };
      close({ chat, topicId, options } satisfies ChatPickerResult);
    } catch (error) {
      // A failure that comes after the model was disposed is dropped, as the page it belongs to is
      // gone.
      if (!model.isDisposed) showFailure(error);
    }
  };
  return (
    <div className={page.page}>
      <NavHeader title={titleKey} />
      <RowSearch keys={keys} value={query} onChange={setQuery} />
      {showForwardOptions && <ForwardOptionSwitches options={options} onChange={setOptions} />}
      <div ref={setScroller} className={page.scroller}>
        {entries.length === 0 && <NoChats model={model} isSearching={isSearching} />}
        <VirtualRows
          ref={keys}
          scroller={scroller}
          count={entries.length}
          rowHeight={60}
          label={l10n(titleKey)}
          keyAt={(index) => PickerEntry.key(entries[index]!)}
          onOpen={(index) => void pick(entries[index]!)}
          onNearEnd={() => {
            model.loadMore();
            void store.load("archive", 100);
          }}
        >
          {(index) => <PickerRow entry={entries[index]!} onTap={() => void pick(entries[index]!)} />}
        </VirtualRows>
      </div>
    </div>
  );
}

/** In the place of the list. As long as more chats are loaded, the wanted one may come. */
function NoChats({ model, isSearching }: { model: ChatListViewModel; isSearching: boolean }) {
  const { store } = model;
  // Without a search nothing in this view loads the archive to its end by itself, so waiting for
  // it could leave the loading note standing.
  const lists = isSearching ? (["main", "archive"] as const) : (["main"] as const);
  const isComplete = useSelector(model, () => lists.every((list) => store.isComplete(list)));
  const chatError = useSelector(model, () => lists.map((list) => store.errorOf(list)).find(Boolean));
  const { contacts } = useAccount();
  const areContactsHere = useSelector(contacts, ({ isLoading }) => !isLoading);
  const areContactsMissing = useSelector(contacts, (all) => all.hasFailed);
  // Asks for all parts again, whichever of them failed, and doesn't stop when the search ends.
  const load = () => {
    for (const list of lists) void store.loadAll(list, () => true);
    void contacts.load();
  };
  // Failure is checked before loading, or a list that broke off unfinished would show the loading
  // note and no way to retry. That there is nothing is said last, once the lists and the contacts
  // are both here.
  if (chatError || areContactsMissing)
    return <LoadFailure error={chatError ?? contacts.error} onRetry={load} />;
  if (!isComplete || !areContactsHere) return <LoadingNote />;
  return isSearching ? (
    <EmptyState title="chatsSearchNoResults" icon="search" />
  ) : (
    <EmptyState title="chatListNoChats" icon="chats" />
  );
}
