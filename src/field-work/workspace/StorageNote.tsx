import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { summarizeQueue } from '../../offline/queue/summarizeQueue.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SyncErrorNote } from './SyncErrorNote.tsx';

/** The end of an object's page: why nothing is being delivered, and that undelivered work can still be lost. */
export function StorageNote({ operations }: { readonly operations: readonly QueuedOperation[] }) {
  const { t } = useTexts();
  return (
    <>
      <SyncErrorNote />
      {summarizeQueue(operations).pending > 0 && (
        <CollapsibleSection title={t('offlineNav.storage')}>
          <p>{t('offlineField.storageRisk')}</p>
        </CollapsibleSection>
      )}
    </>
  );
}
