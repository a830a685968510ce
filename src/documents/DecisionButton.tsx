import type { ComponentProps } from 'react';
import { RunButton } from '../core/ui/RunButton.tsx';
import type { Reason } from './useReason.ts';

interface Props extends ComponentProps<typeof RunButton> {
  readonly reason: Reason;
}

/** Is off until the reason is given that goes along with it, and says so. */
export function DecisionButton({ reason, disabled = false, ...attributes }: Props) {
  return (
    <RunButton
      {...attributes}
      disabled={disabled || reason.isMissing}
      aria-describedby={reason.isMissing ? reason.askedBy : undefined}
    />
  );
}
