import { useTexts } from '../../translations/useTexts.ts';
import { ReasonField } from './ReasonField.tsx';
import type { Reason } from './useReason.ts';

interface Props {
  readonly reason: Reason;
  readonly label?: string;
  readonly isDisabled?: boolean;
}

/** The reason that goes along with every decision on the page. In ".decision-tools" it stays in sight beside them. */
export function SharedReasonField({ reason, label, isDisabled = false }: Props) {
  const { t } = useTexts();
  return (
    <>
      <ReasonField
        {...(label && { label })}
        value={reason.text}
        placeholder={t('planning.reasonFirst')}
        disabled={isDisabled}
        onChange={({ target }) => reason.type(target.value)}
      />
      <span id={reason.askedBy} hidden>
        {t('planning.reasonFirst')}
      </span>
    </>
  );
}
