import type { ReactNode } from "react";
import { FormattedTextView } from "../../richText/FormattedTextView.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { TranslationBlock } from "./TranslationBlock.tsx";

interface CaptionTextProps extends Pick<ContentProps, "message" | "interactions"> {
  /** Stands in the corner at the end of the text. */
  end?: ReactNode;
}

/** What the sender wrote to what the message brings, and what that says in the user's language. */
export function CaptionText({ message, interactions, end }: CaptionTextProps) {
  const onCommand = (command: string) => interactions.onSendCommand(command, message);
  return (
    <>
      {(message.text !== "" || end) && (
        <FormattedTextView
          text={message.text}
          entities={message.textEntities}
          onCommand={onCommand}
          end={end}
        />
      )}
      <TranslationBlock message={message} onCommand={onCommand} />
    </>
  );
}
