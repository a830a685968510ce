import type { ComponentProps } from 'react';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import type { AskedReason } from './useAskedReason.ts';

interface Props extends Omit<ComponentProps<typeof GatedButton>, 'disabledReason'> {
  readonly reason: AskedReason;
  /** What else it waits for, told beside it. */
  readonly disabledReason?: string | undefined;
}

/** Is off until the reason is given that goes along with it: the field for that is in sight, and asks for it. */
export function DecisionButton({ reason, disabledReason, disabled = false, ...attributes }: Props) {
  return (
    <GatedButton
      aria-describedby={reason.isMissing ? reason.askedBy : undefined}
      {...attributes}
      disabled={disabled || reason.isMissing}
      disabledReason={disabledReason}
    />
  );
}
