import { type ComponentProps, type ReactNode, useId } from 'react';
import { RunButton } from './RunButton.tsx';

interface Props extends ComponentProps<typeof RunButton> {
  /** Why it is off, told beside it. `disabled` is for what is plain to see. */
  readonly disabledReason: ReactNode;
}

/** A button that says what it still waits for. It stands in a row, such as ".actions". */
export function GatedButton({ disabledReason, isRunning = false, disabled = false, ...attributes }: Props) {
  const reasonId = useId();
  const isOff = Boolean(disabledReason) && !isRunning;
  return (
    <>
      <RunButton
        {...attributes}
        isRunning={isRunning}
        disabled={isOff || disabled}
        {...(isOff && { 'aria-describedby': reasonId })}
      />
      {isOff && (
        <small id={reasonId} className="off-reason">
          {disabledReason}
        </small>
      )}
    </>
  );
}
