/*
 * Swaps its children for a notice when drawing them throws, and reports the error. React raises
 * `isBroken` through the static method; the retry button lowers it. Errors from event handlers or
 * promises don't arrive here.
 */
import { Component, type ReactNode } from "react";
import { reportError } from "../base/reportError.ts";
import { Button } from "../components/controls/Button.tsx";
import { EmptyState } from "../components/labels/EmptyState.tsx";
import { NavHeader } from "../components/NavHeader.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import page from "../theme/page.module.css";
import styles from "./PageErrorBoundary.module.css";

/** A page that fails while it is drawn says so in its place, and leaves the rest of the program alone. */
export class PageErrorBoundary extends Component<{ children: ReactNode }, { isBroken: boolean }> {
  override state = { isBroken: false };

  static getDerivedStateFromError(): { isBroken: boolean } {
    return { isBroken: true };
  }

  /**
   * Reporting is a side effect, so it waits for the commit; the static method must stay pure.
   */
  override componentDidCatch(error: Error): void {
    reportError(error);
  }

  override render(): ReactNode {
    if (!this.state.isBroken) return this.props.children;
    // The children mount afresh, without their former component state; if they throw again, the
    // notice returns.
    return <BrokenPage onRetry={() => this.setState({ isBroken: false })} />;
  }
}

/**
 * A function of its own because hooks can't run in a class's `render`.
 */
function BrokenPage({ onRetry }: { onRetry: () => void }) {
  const { l10n } = useL10n();
  return (
    <div className={page.page}>
      <NavHeader title="" />
      <div className={styles.notice} role="alert">
        <EmptyState icon="warning" title="pageFailed" compact />
        <Button onTap={onRetry}>{l10n("commonTryAgain")}</Button>
      </div>
    </div>
  );
}
