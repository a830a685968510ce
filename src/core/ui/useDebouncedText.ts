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
  const [typed, setTyped] = useState({ text: value, isPending: false });
  const settle = useEffectEvent(() => {
    setTyped({ ...typed, isPending: false });
    const text = toPlainText(typed.text);
    if (text !== value) onChange(text);
  });
  useEffect(() => {
    if (!typed.isPending) return undefined;
    const timer = setTimeout(settle, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  // Replacing the typed text by its normalized form would undo a selection and move the caret.
  const isShown = typed.isPending || toPlainText(typed.text).trim() === value.trim();
  return [isShown ? typed.text : value, (text) => setTyped({ text, isPending: true })];
}
