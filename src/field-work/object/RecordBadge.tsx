import { DeliveryBadge } from '../../offline/ui/DeliveryBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { LastEntryState } from './readRecordState.ts';

/** Says of an entry that it is still on its way, or that somebody has to look at it; nothing when it has arrived. */
export function RecordBadge({ isPending, refusal }: LastEntryState) {
  const { t } = useTexts();
  if (refusal) {
    return <DeliveryBadge delivery="attention">{t(`offlineField.status.${refusal}`)}</DeliveryBadge>;
  }
  return isPending && <DeliveryBadge delivery="waiting">{t('compactWork.pending')}</DeliveryBadge>;
}
