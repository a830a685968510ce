import { type ButtonHTMLAttributes, useRef } from 'react';
import { useReturningFocus } from './useReturningFocus.ts';

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  readonly isRunning: boolean;
}

/** Out of reach while what it has begun still runs; whoever pressed it by key goes on there. */
export function RunButton({ isRunning, disabled = false, ...attributes }: Props) {
  const button = useRef<HTMLButtonElement>(null);
  useReturningFocus(button, isRunning);
  return (
    <button
      ref={button}
      type="button"
      aria-busy={isRunning}
      disabled={disabled || isRunning}
      {...attributes}
    />
  );
}
