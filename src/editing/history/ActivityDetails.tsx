import type { ActivityEntry } from '../../core/contracts/history.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ChangeValue } from './ChangeValue.tsx';
import { hideSecrets } from './hideSecrets.ts';

/** What a change in the log was about, and the place in a document that it was taken from. */
export function ActivityDetails({ changes, source }: Pick<ActivityEntry, 'changes' | 'source'>) {
  const { t } = useTexts();
  return (
    <>
      {changes != null && <ChangeValue value={hideSecrets(changes)} />}
      {source?.documentId && (
        <p>
          {t('stage322.source')}: {shortenUuid(source.documentId).primary} ·{' '}
          {source.page == null ? '—' : t('documents.pageNumber', { page: source.page })}
          {source.reference && ` · ${source.reference}`}
        </p>
      )}
    </>
  );
}
