import type { ButtonHTMLAttributes } from 'react';
import { heldWhile } from './heldWhile.ts';

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  readonly isRunning: boolean;
}

/** Does nothing more while what it has begun still runs, but whoever pressed it stays on it. */
export function RunButton({ isRunning, disabled = false, ...attributes }: Props) {
  return (
    <button
      type="button"
      aria-busy={isRunning}
      disabled={disabled && !isRunning}
      {...attributes}
      {...heldWhile(isRunning)}
    />
  );
}
