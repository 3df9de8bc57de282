import { type KeyboardEvent, type ReactNode, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import text from "../../theme/text.module.css";
import styles from "./PostFrame.module.css";

interface PostFrameProps {
  name: string;
  photo?: TdFileRef;
  /** Groups and channels, unless they are set to be round. */
  isSquare?: boolean;
  message: ChatMessage;
  /** The whole post in words, for screen readers. */
  label: string;
  /** Where it was posted or how many saw it, beside its time. */
  aside?: ReactNode;
  onOpenAuthor?: () => void;
  /** As high as the post, in window pixels. */
  onShowActions?: (rect: DOMRect) => void;
  /** The Enter key on the post itself. */
  onOpen?: () => void;
  className?: string;
  children: ReactNode;
}

/** A card with who posted something and when, around what it is. */
export function PostFrame(props: PostFrameProps) {
  const { name, photo, isSquare, message, aside, onOpenAuthor, onShowActions, onOpen } = props;
  const { l10n } = useL10n();
  const post = useRef<HTMLElement>(null);
  const showActions = onShowActions && (() => onShowActions(post.current!.getBoundingClientRect()));
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const isMenu = event.key === "ContextMenu" || (event.key === "F10" && event.shiftKey);
    if (isMenu && showActions) showActions();
    else if (event.key === "Enter" && event.target === event.currentTarget) onOpen?.();
    else return;
    event.preventDefault();
  };
  return (
    <article
      ref={post}
      className={classNames(styles.post, props.className)}
      // A list leads the keyboard from post to post.
      tabIndex={-1}
      aria-label={props.label}
      data-protected={message.isProtected}
      onKeyDown={onKeyDown}
    >
      <div className={styles.head}>
        <Pressable className={styles.author} label={name} disabled={!onOpenAuthor} onTap={onOpenAuthor}>
          <PhotoAvatar title={name} photo={photo} size={40} isSquare={isSquare} />
          <span className={styles.lines}>
            <span dir="auto" className={`${text.bodyLarge} ${text.oneLine} ${styles.name}`}>
              {name}
            </span>
            <span className={`${text.caption} ${styles.facts}`}>
              <time>{DateText.separatorLabel(message.date)}</time>
              {message.isEdited && <AppIcon icon="pencil" size={11} label={l10n("messageStateEdited")} />}
              {message.isSending && <AppIcon icon="clock" size={12} label={l10n("messageStateSending")} />}
              {message.isFailed && (
                <AppIcon
                  icon="warningCircle"
                  size={14}
                  color="var(--tag-red)"
                  label={l10n("messageStateFailed")}
                />
              )}
              {aside}
            </span>
          </span>
        </Pressable>
        {showActions && (
          <Pressable className={styles.more} label={l10n("momentsMore")} onTap={showActions}>
            <AppIcon icon="more" size={20} />
          </Pressable>
        )}
      </div>
      {props.children}
    </article>
  );
}
