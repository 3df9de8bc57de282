import { type ChangeEvent, type CompositionEvent, type FocusEvent, useState } from "react";
import { characterCount, withinLimit } from "./withinLimit.ts";

type Field = HTMLInputElement | HTMLTextAreaElement;

interface TypedTextOptions {
  readonly value: string;
  readonly onChange: (text: string) => void;
  readonly maxLength?: number;
  /** By default as Telegram does. */
  readonly count?: (text: string) => number;
  /** What of a typed or pasted text the field takes. */
  readonly clean?: (text: string) => string;
}

/**
 * For a field whose text may become another one as it is typed. An input method would write all of it once more whenever
 * that happens: so the field shows what it composes until it is done, and only then what became of it.
 */
export function useTypedText({ value, onChange, maxLength, count, clean = asTyped }: TypedTextOptions) {
  const [composition, setComposition] = useState<{ before: string; text: string }>();
  const before = composition?.before ?? value;
  const settle = (field: Field) => {
    setComposition(undefined);
    const caret = clean(field.value.slice(0, field.selectionEnd ?? undefined)).length;
    const change = { before, next: clean(field.value), caret };
    const fitting = withinLimit(change, maxLength, count ?? characterCount);
    if (fitting.text !== composition?.text) onChange(fitting.text);
    if (fitting.text === field.value) return;
    // Else the caret would go to the end.
    field.value = fitting.text;
    field.setSelectionRange(fitting.caret, fitting.caret);
  };
  return {
    value: composition?.text ?? value,
    onChange: ({ currentTarget: field, nativeEvent }: ChangeEvent<Field>) => {
      if (!(nativeEvent as InputEvent).isComposing) return settle(field);
      setComposition({ before, text: field.value });
      onChange(field.value);
    },
    onCompositionEnd: ({ currentTarget }: CompositionEvent<Field>) => settle(currentTarget),
    // No browser tells the end of a composition in a field that is taken out of the page.
    onBlur: ({ currentTarget }: FocusEvent<Field>) => composition && settle(currentTarget),
  };
}

const asTyped = (text: string) => text;
