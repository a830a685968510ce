import { type ComponentProps, useId } from 'react';
import { RunButton } from '../core/ui/RunButton.tsx';
import type { Reason } from './useReason.ts';

interface Props extends ComponentProps<typeof RunButton> {
  readonly reason: Reason;
  /** What else it waits for, told beside it. */
  readonly offReason?: string | undefined;
}

/** Is off until the reason is given that goes along with it: the field for that is in sight, and asks for it. */
export function DecisionButton({ reason, offReason, disabled = false, ...attributes }: Props) {
  const offReasonId = useId();
  const asksForReason = reason.isMissing ? reason.askedBy : undefined;
  return (
    <>
      <RunButton
        {...attributes}
        disabled={disabled || reason.isMissing || offReason !== undefined}
        aria-describedby={offReason ? offReasonId : asksForReason}
      />
      {offReason && (
        <small id={offReasonId} className="off-reason">
          {offReason}
        </small>
      )}
    </>
  );
}
