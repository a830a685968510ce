import type { ComponentProps } from 'react';
import { SearchField } from './SearchField.tsx';
import { useDebouncedText } from './useDebouncedText.ts';

const MOST_LETTERS = 200;

/**
 * A search field that reports its text once the user pauses typing, for lists that the server searches or that are
 * slow to render.
 */
export function DebouncedSearchField({ value, onChange, ...field }: ComponentProps<typeof SearchField>) {
  const [text, setText] = useDebouncedText(value, onChange);
  return <SearchField {...field} value={text} onChange={(typed) => setText(typed.slice(0, MOST_LETTERS))} />;
}
