import { type ComponentProps, useEffect, useEffectEvent, useState } from 'react';
import { SearchField } from './SearchField.tsx';

const SETTLE_MS = 250;
const MOST_LETTERS = 200;

/** The search of a list that is asked for at the server: it tells what was typed once the hand rests. */
export function SettledSearchField({ value, onChange, ...field }: ComponentProps<typeof SearchField>) {
  const [typed, setTyped] = useState<string>();
  const settle = useEffectEvent(() => {
    setTyped(undefined);
    if (typed !== undefined && typed !== value) onChange(typed);
  });
  useEffect(() => {
    if (typed === undefined) return undefined;
    const timer = setTimeout(settle, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  return (
    <SearchField
      {...field}
      value={typed ?? value}
      onChange={(text) => setTyped(text.slice(0, MOST_LETTERS))}
    />
  );
}
