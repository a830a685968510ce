import type { ComponentProps } from 'react';
import { SearchField } from './SearchField.tsx';
import { useDebouncedText } from './useDebouncedText.ts';

const MOST_LETTERS = 200;

/** The search of a list that is asked for at the server, or takes long to draw: it tells what was typed once the hand rests. */
export function DebouncedSearchField({ value, onChange, ...field }: ComponentProps<typeof SearchField>) {
  const [text, setText] = useDebouncedText(value, onChange);
  return <SearchField {...field} value={text} onChange={(typed) => setText(typed.slice(0, MOST_LETTERS))} />;
}
