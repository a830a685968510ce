import { type InputHTMLAttributes, useId } from 'react';
import { toOneLine } from '../contracts/toOneLine.ts';

interface Props extends InputHTMLAttributes<HTMLInputElement> {
  readonly label: string;
  readonly hint?: string | undefined;
}

/**
 * An input with its label, and below it what there is to know about filling it in. The browser keeps nothing of what is
 * typed, unless `autoComplete` names what it may fill in itself.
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
          // Of a text with breaks it would join the words.
          value={typeof value === 'string' ? toOneLine(value) : value}
          {...attributes}
        />
      </label>
      {hint && <small id={hintId}>{hint}</small>}
    </div>
  );
}
