import { type InputHTMLAttributes, useId } from 'react';
import { toOneLine } from '../contracts/toOneLine.ts';

interface Props extends InputHTMLAttributes<HTMLInputElement> {
  readonly label: string;
  readonly hint?: string | undefined;
}

/**
 * An input with a label and, below it, a hint. The browser stores nothing of the typed text, unless `autoComplete`
 * says what it may fill in.
 */
export function TextField({ label, hint, value, ...attributes }: Props) {
  const hintId = useId();
  return (
    <div className="field">
      <label>
        {label}
        <input
          autoComplete="off"
          aria-describedby={hint && hintId}
          // An `<input>` drops line breaks, which would join words.
          value={typeof value === 'string' ? toOneLine(value) : value}
          {...attributes}
        />
      </label>
      {hint && <small id={hintId}>{hint}</small>}
    </div>
  );
}
