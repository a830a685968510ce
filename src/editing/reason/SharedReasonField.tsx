import { useTexts } from '../../translations/useTexts.ts';
import { askForReason } from './isReason.ts';
import { ReasonField } from './ReasonField.tsx';
import type { AskedReason } from './useAskedReason.ts';

interface Props {
  readonly reason: AskedReason;
  readonly label?: string;
  readonly isDisabled?: boolean;
}

/**
 * The field for a reason that all nearby decisions share. Inside ".decision-tools", it stays visible during
 * scrolling.
 */
export function SharedReasonField({ reason, label, isDisabled = false }: Props) {
  const { t } = useTexts();
  const missing = askForReason(reason.text);
  return (
    <>
      <ReasonField
        isAsking
        label={label}
        value={reason.text}
        disabled={isDisabled}
        onChange={({ target }) => reason.type(target.value)}
      />
      <span id={reason.askedBy} hidden>
        {missing && t(missing)}
      </span>
    </>
  );
}
