import type { ComponentProps } from 'react';
import { SearchField } from './SearchField.tsx';
import { useSettledText } from './useSettledText.ts';

const MOST_LETTERS = 200;

/** The search of a list that is asked for at the server, or takes long to draw: it tells what was typed once the hand rests. */
export function SettledSearchField({ value, onChange, ...field }: ComponentProps<typeof SearchField>) {
  const [text, setText] = useSettledText(value, onChange);
  return <SearchField {...field} value={text} onChange={(typed) => setText(typed.slice(0, MOST_LETTERS))} />;
}
