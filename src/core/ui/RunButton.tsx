import { type ComponentProps, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { ariaDisabledWhile } from './ariaDisabledWhile.ts';

interface Props extends ComponentProps<'button'> {
  readonly isRunning?: boolean;
}

/**
 * A button that ignores clicks while its action is running, but keeps the focus. It also keeps the focus if its own
 * success disables it, as on the last page of a list.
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
  // React misses the focus event when a closing dialog returns the focus to the button.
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
