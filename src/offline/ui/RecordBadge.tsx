import { useTexts } from '../../translations/useTexts.ts';
import type { SyncStatus } from '../offlineTypes.ts';
import { DeliveryBadge } from './DeliveryBadge.tsx';

interface Props {
  readonly isPending: boolean;
  readonly refusal?: SyncStatus | undefined;
}

/** Marks an entry as pending or as needing attention. Renders nothing once the entry has been delivered. */
export function RecordBadge({ isPending, refusal }: Props) {
  const { t } = useTexts();
  if (refusal) {
    return <DeliveryBadge delivery="attention">{t(`offlineField.status.${refusal}`)}</DeliveryBadge>;
  }
  return isPending && <DeliveryBadge delivery="waiting">{t('compactWork.pending')}</DeliveryBadge>;
}
