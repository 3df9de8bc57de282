import { Component, type ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { reportError } from "../../../base/reportError.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import rowStyles from "./BubbleRow.module.css";
import styles from "./bubble.module.css";

interface Props {
  message: ChatMessage;
  isOutgoing: boolean;
  children: ReactNode;
}

interface State {
  message: ChatMessage | null;
  isBroken: boolean;
}

/** A message that can't be drawn shows its bare text, and leaves the others alone. */
export class BubbleErrorBoundary extends Component<Props, State> {
  override state: State = { message: null, isBroken: false };

  static getDerivedStateFromProps({ message }: Props, state: State): State | null {
    // A new version of the message may go well.
    return message === state.message ? null : { message, isBroken: false };
  }

  static getDerivedStateFromError(): Partial<State> {
    return { isBroken: true };
  }

  override componentDidCatch(error: Error): void {
    reportError(error);
  }

  override render(): ReactNode {
    const { message, isOutgoing, children } = this.props;
    if (!this.state.isBroken) return children;
    const side = isOutgoing ? "outgoing" : "incoming";
    return (
      <div className={classNames(rowStyles.row, rowStyles[side], styles[side])}>
        <div className={classNames(styles.bubble, rowStyles.broken)}>{message.text}</div>
      </div>
    );
  }
}
