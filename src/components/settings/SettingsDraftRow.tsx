import { type ComponentProps, useState } from "react";
import { useBackHandler } from "../../navigation/usePage.ts";
import type { Unfinished } from "../../tdlib/Unfinished.ts";
import { SettingsFieldRow } from "./SettingsFieldRow.tsx";

interface SettingsDraftRowProps extends Omit<ComponentProps<typeof SettingsFieldRow>, "onChange"> {
  /** Has what is typed until it counts. */
  draft: Unfinished<string>;
  onDone: (value: string) => void;
}

/**
 * A field that counts once its user goes on to something else: nothing may be sent to half an address, nor a key to the
 * wrong one. Whoever is called away, or looks something up in another window, finds it half typed.
 */
export function SettingsDraftRow({ draft, value, onDone, ...row }: SettingsDraftRowProps) {
  const [typed, setTyped] = useState(draft.content);
  const [wasLeft] = useState(typed !== undefined);
  const finish = () => {
    const { content } = draft;
    if (content === undefined) return;
    draft.keep(undefined);
    setTyped(undefined);
    onDone(content);
  };
  useBackHandler(() => {
    finish();
    return false;
  });
  return (
    <SettingsFieldRow
      {...row}
      autoFocus={wasLeft}
      value={typed ?? value}
      onChange={(next) => {
        setTyped(next);
        draft.keep(next);
      }}
      onBlur={({ currentTarget: field }) => {
        // The lock, a call and a question put the page aside before they take its keyboard.
        if (document.hasFocus() && !field.closest("[inert]")) finish();
      }}
      onSubmit={finish}
    />
  );
}
