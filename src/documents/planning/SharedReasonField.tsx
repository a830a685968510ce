import { useTexts } from '../../translations/useTexts.ts';
import type { Reason } from '../useReason.ts';
import { ReasonField } from './ReasonField.tsx';

/** The reason that goes along with every decision on the page. */
export function SharedReasonField({ reason }: { readonly reason: Reason }) {
  const { t } = useTexts();
  return (
    <ReasonField
      value={reason.text}
      placeholder={t('planning.reasonFirst')}
      onChange={({ target }) => reason.type(target.value)}
    />
  );
}
