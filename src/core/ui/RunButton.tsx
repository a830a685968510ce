import { type ComponentProps, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { ariaDisabledWhile } from './ariaDisabledWhile.ts';

interface Props extends ComponentProps<'button'> {
  readonly isRunning?: boolean;
}

/**
 * Does nothing more while what it has begun still runs, but whoever pressed it stays on it: also where its own success
 * has switched it off, as on the last page of a list.
 */
export function RunButton({
  isRunning = false,
  disabled = false,
  ref,
  onFocus,
  onBlur,
  ...attributes
}: Props) {
  const [hasFocus, setHasFocus] = useState(false);
  const isHeld = isRunning || (disabled && hasFocus);
  const button = useRef<HTMLButtonElement>(null);
  useImperativeHandle<HTMLButtonElement | null, HTMLButtonElement | null>(ref, () => button.current, []);
  // A question that closes gives the focus back without an event.
  useLayoutEffect(() => {
    if (disabled && document.activeElement === button.current) setHasFocus(true);
  }, [disabled]);
  return (
    <button
      ref={button}
      type="button"
      aria-busy={isRunning}
      disabled={disabled && !isHeld}
      onFocus={(event) => {
        setHasFocus(true);
        onFocus?.(event);
      }}
      onBlur={(event) => {
        setHasFocus(false);
        onBlur?.(event);
      }}
      {...attributes}
      {...ariaDisabledWhile(isHeld)}
    />
  );
}
