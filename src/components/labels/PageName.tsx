import { useL10n } from "../../l10n/useL10n.ts";
import { usePageTitleId } from "../../navigation/usePage.ts";

/** What screen readers call a page that has no title to be seen. Key or text. */
export function PageName({ children }: { children: string }) {
  const { l10n } = useL10n();
  return (
    <h1 hidden id={usePageTitleId()}>
      {l10n(children)}
    </h1>
  );
}
