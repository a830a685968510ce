import { useRef } from 'react';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';

/**
 * What is chosen and typed for a `RangeTool`. After a save the fields named in `typed`, texts or maps, are empty again; a
 * cable or the like stays for the next range.
 */
export function useRangeInput<Input extends object>(
  key: string,
  first: Input,
  typed: readonly (keyof Input)[],
) {
  const next = useRef(first);
  const isTyped = (input: Input) => typed.some((name) => isFilled(input[name]));
  const [input, setInput, forgetSentInput] = useKeptInput(key, () => next.current, isTyped);
  return {
    input,
    setInput,
    isEdited: isTyped(input),
    /** For the tool: takes away what was sent, and leaves what was typed since. */
    forgetSent() {
      const emptied = typed.map((name) => [name, first[name]]);
      next.current = { ...input, ...Object.fromEntries(emptied) };
      forgetSentInput();
    },
  };
}

function isFilled(value: unknown): boolean {
  return value instanceof Map ? value.size > 0 : value !== '';
}
