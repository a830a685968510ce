import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { summarizeQueue } from '../../offline/queue/summarizeQueue.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SyncErrorNote } from './SyncErrorNote.tsx';

/** Ends a page of work: what is only on the device can still be lost, and why nothing is on its way. */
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
