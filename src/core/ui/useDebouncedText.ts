import { useEffect, useEffectEvent, useState } from 'react';
import { toPlainText } from '../contracts/toPlainText.ts';

const SETTLE_MS = 250;

/**
 * Returns the text as it is being typed, and calls `onChange` once the user pauses. For texts that start a request.
 */
export function useDebouncedText(
  value: string,
  onChange: (text: string) => void,
): readonly [string, (typed: string) => void] {
  const [typed, setTyped] = useState<string>();
  const settle = useEffectEvent(() => {
    setTyped(undefined);
    const text = typed === undefined ? value : toPlainText(typed);
    if (text !== value) onChange(text);
  });
  useEffect(() => {
    if (typed === undefined) return undefined;
    const timer = setTimeout(settle, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  return [typed ?? value, setTyped];
}
