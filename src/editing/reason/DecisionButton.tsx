import type { ComponentProps } from 'react';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import type { AskedReason } from './useAskedReason.ts';

interface Props extends Omit<ComponentProps<typeof GatedButton>, 'disabledReason'> {
  readonly reason: AskedReason;
  /** Another reason why the button is disabled, shown beside it. */
  readonly disabledReason?: string | undefined;
}

/**
 * The button of a decision that needs a reason. Disabled until the user has entered one. Shows no explanation for
 * that, since the visible field for the reason asks for it.
 */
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
