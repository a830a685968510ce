import { useTexts } from '../../translations/useTexts.ts';
import type { RecordState } from './readRecordState.ts';

/** Says of an entry that it is still on its way, or that somebody has to look at it; nothing when it has arrived. */
export function RecordBadge({ isPending, refusal }: RecordState) {
  const { t } = useTexts();
  if (refusal) return <span className="badge blocked">{t(`offlineField.status.${refusal}`)}</span>;
  return isPending && <span className="badge pending">{t('compactWork.pending')}</span>;
}
