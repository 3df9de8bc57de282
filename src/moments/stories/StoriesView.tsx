import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { Allowance } from "../../chat/beginning/Allowance.ts";
import { TelegramRichText } from "../../chat/richText/TelegramRichText.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { Aim } from "../../components/pressable/Aim.ts";
import { pressPause } from "../../components/pressable/pressPause.ts";
import { useIsWatched } from "../../components/useIsWatched.ts";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useClosePage, usePageTitleId } from "../../navigation/usePage.ts";
import { usePeople } from "../../people/usePeople.ts";
import text from "../../theme/text.module.css";
import styles from "./StoriesView.module.css";
import { StoryReplyField } from "./StoryReplyField.tsx";
import { StoryShow } from "./StoryShow.ts";
import { StoryTime } from "./StoryTime.tsx";
import { StoryVideo } from "./StoryVideo.tsx";
import { TurnAreas } from "./TurnAreas.tsx";

/** Shows the stories of one chat after the other, and then those of the next chats. */
export function StoriesView({ chatId }: { chatId: number }) {
  return <Show key={chatId} chatId={chatId} />;
}

function Show({ chatId }: { chatId: number }) {
  const { l10n } = useL10n();
  const account = useAccount();
  const { ghostMode } = useModels();
  const close = useClosePage();
  const viewer = useRef<HTMLElement>(null);
  const isWatched = useIsWatched(viewer);
  const [isHeld, setHeld] = useState(false);
  /** A hand is on its way to something here, and means this story. */
  const [isAimed, setAimed] = useState(false);
  const [isPaused, setPaused] = useState(false);
  const [isWriting, setWriting] = useState(false);
  const [show] = useState(() => new StoryShow(account, chatId, () => !ghostMode.suppressReadReceipts, close));
  useLayoutEffect(() => viewer.current!.focus({ preventScroll: true }), []);
  useEffect(() => {
    show.start();
    return () => show.dispose();
  }, [show]);
  useEffect(() => show.watch(isWatched), [show, isWatched]);
  useEffect(() => {
    const aim = new Aim(viewer.current!, () => setAimed(aim.isOn));
    return () => aim.dispose();
  }, []);
  const { current, state, story } = useSelector(
    show,
    ({ current, state, story }) => ({ current, state, story }),
    shallowEqual,
  );
  const turn = (step: number) => {
    setPaused(false);
    // The field goes with its story, and a field that goes doesn't tell that it lost the keyboard.
    setWriting(false);
    if (step > 0) show.next();
    else show.previous();
  };
  // Its day is over, or it was taken back.
  const isGone = useSelector(account.stories, (store) => current && !store.has(current));
  const leavesNow = isGone && !isWriting;
  useEffect(() => {
    if (leavesNow) turn(1);
  }, [leavesNow]);
  useLayoutEffect(() => pressPause.begin(), [current]);
  if (!current) return <section ref={viewer} className={styles.viewer} tabIndex={-1} />;

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.target instanceof HTMLTextAreaElement) return;
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (step) turn(step);
    else if (event.key === " " && event.target === event.currentTarget) setPaused(!isPaused);
    else return;
    event.preventDefault();
  };
  const isRunning = isWatched && !isHeld && !isAimed && !isPaused && !isWriting && state === "loaded";
  const media = state === "failed" ? undefined : story?.media;
  const key = `${current.chatId}:${current.storyId}`;
  return (
    <section
      ref={viewer}
      className={styles.viewer}
      data-theme="dark"
      aria-label={l10n("momentsStories")}
      tabIndex={-1}
      onKeyDown={onKeyDown}
    >
      {media?.video ? (
        <StoryVideo
          key={key}
          story={story!}
          show={show}
          isRunning={isRunning}
          onPause={() => setPaused(true)}
          onEnd={() => show.next()}
          onFail={() => show.fail()}
        />
      ) : (
        media && <TDImage key={key} image={media.image} fit="contain" className={styles.picture} />
      )}
      <TurnAreas onTurn={turn} onHold={setHeld} />
      {state === "loading" && (
        <div className={styles.middle}>
          <ProgressRing size={32} color="#fff" />
        </div>
      )}
      {state === "loaded" && !media && (
        <div className={styles.middle}>
          <AppIcon icon="moments" size={48} />
          <p className={text.body}>{l10n("storyUnsupported")}</p>
        </div>
      )}
      {state === "failed" && (
        <div className={styles.middle} role="alert">
          <AppIcon icon="warningCircle" size={48} />
          <p className={text.body}>{l10n("storyLoadFailed")}</p>
          <button type="button" className={styles.retry} onClick={() => void show.load()}>
            {l10n("commonTryAgain")}
          </button>
        </div>
      )}
      <div className={styles.head}>
        <StoryTime
          key={current.chatId}
          current={current}
          isRunning={isRunning}
          isTimed={state === "loaded" && !media?.video}
          onEnd={() => show.next()}
        />
        <div className={styles.line}>
          <Poster chatId={current.chatId} date={story?.date} />
          <IconButton
            icon={isPaused ? "playSolid" : "pauseSolid"}
            label={l10n(isPaused ? "musicPlayerPlay" : "musicPlayerPause")}
            color="#fff"
            onTap={() => setPaused(!isPaused)}
          />
          <IconButton icon="close" label={l10n("commonClose")} color="#fff" onTap={() => close()} />
        </div>
      </div>
      {story && state !== "failed" && (
        <footer key={`foot of ${key}`} className={styles.foot}>
          {story.caption && (
            // Whoever scrolls is reading.
            <div
              className={styles.caption}
              data-protected={story.isProtected || undefined}
              onScroll={() => setPaused(true)}
            >
              <TelegramRichText
                className={classNames(text.body, styles.words)}
                {...new Allowance().text({ text: story.caption, entities: story.entities })}
                linkColor="#9fd0ff"
              />
            </div>
          )}
          {story.canBeReplied && (
            <StoryReplyField
              story={story}
              onWriting={setWriting}
              // The field takes the keyboard back at first; the story goes on without it.
              onSent={() => setTimeout(() => viewer.current?.focus({ preventScroll: true }))}
            />
          )}
        </footer>
      )}
    </section>
  );
}

function Poster({ chatId, date }: { chatId: number; date: number | undefined }) {
  const chat = usePeople(chatId, (people) => people.chat(chatId));
  const { l10n } = useL10n();
  const name = chat?.name || l10n("momentsUnknown");
  return (
    <div className={styles.poster} role="status">
      <PhotoAvatar title={name} photo={chat?.photo} size={36} />
      <h1 id={usePageTitleId()} dir="auto" className={classNames(text.callout, text.oneLine, styles.name)}>
        {name}
      </h1>
      {date !== undefined && (
        <time className={classNames(text.footnote, styles.date)}>{DateText.listLabel(date)}</time>
      )}
    </div>
  );
}
