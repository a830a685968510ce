import { type InputHTMLAttributes, useId } from 'react';

interface Props extends InputHTMLAttributes<HTMLInputElement> {
  readonly label: string;
  readonly hint?: string | undefined;
}

/** An input with its label, and below it what there is to know about filling it in. */
export function TextField({ label, hint, ...attributes }: Props) {
  const hintId = useId();
  return (
    <div className="field">
      <label>
        {label}
        <input aria-describedby={hint && hintId} {...attributes} />
      </label>
      {hint && <small id={hintId}>{hint}</small>}
    </div>
  );
}
