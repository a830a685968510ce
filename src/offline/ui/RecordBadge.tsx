import { useTexts } from '../../translations/useTexts.ts';
import type { SyncStatus } from '../offlineTypes.ts';
import { DeliveryBadge } from './DeliveryBadge.tsx';

interface Props {
  readonly isPending: boolean;
  readonly refusal?: SyncStatus | undefined;
}

/** Says of an entry that it is still on its way, or that somebody has to look at it; nothing when it has arrived. */
export function RecordBadge({ isPending, refusal }: Props) {
  const { t } = useTexts();
  if (refusal) {
    return <DeliveryBadge delivery="attention">{t(`offlineField.status.${refusal}`)}</DeliveryBadge>;
  }
  return isPending && <DeliveryBadge delivery="waiting">{t('compactWork.pending')}</DeliveryBadge>;
}
