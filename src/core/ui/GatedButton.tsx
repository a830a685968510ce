import { type ComponentProps, type ReactNode, useId } from 'react';
import { RunButton } from './RunButton.tsx';

interface Props extends Omit<ComponentProps<typeof RunButton>, 'isRunning' | 'disabled'> {
  /** Why it is off, told beside it; without a reason it can be pressed. */
  readonly offReason: ReactNode;
  readonly isRunning?: boolean;
}

/** A button that says what it still waits for. It stands in a row, such as ".actions". */
export function GatedButton({ offReason, isRunning = false, ...attributes }: Props) {
  const reasonId = useId();
  const isOff = Boolean(offReason) && !isRunning;
  return (
    <>
      <RunButton
        {...attributes}
        isRunning={isRunning}
        disabled={isOff}
        aria-describedby={isOff ? reasonId : undefined}
      />
      {isOff && (
        <small id={reasonId} className="off-reason">
          {offReason}
        </small>
      )}
    </>
  );
}
