import { useRef } from 'react';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';

/**
 * Holds the input of a `RangeTool`. A save clears the fields listed in `typed`, which are texts or maps. Other
 * fields, such as the cable, stay for the next range.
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
    /** For `RangeTool`: clears the input that was sent, but keeps what was typed since. */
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
