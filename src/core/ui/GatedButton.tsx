import { type ComponentProps, type ReactNode, useId } from 'react';
import { RunButton } from './RunButton.tsx';

interface Props extends ComponentProps<typeof RunButton> {
  /** Why the button is disabled, shown beside it. Use `disabled` alone if the reason is obvious. */
  readonly disabledReason: ReactNode;
}

/** A button that explains why it is disabled. Needs a row around it, such as ".actions". */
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
