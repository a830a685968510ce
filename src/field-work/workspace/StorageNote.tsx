import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { summarizeQueue } from '../../offline/queue/summarizeQueue.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** Ends a page of work: what is only on the device can still be lost, and why nothing is on its way. */
export function StorageNote({ operations }: { readonly operations: readonly QueuedOperation[] }) {
  const { t, tFirst } = useTexts();
  const syncError = useLayerState((layer) => layer.getSyncState().error);
  return (
    <>
      {syncError && (
        <p role="status" className="work-warning">
          {tFirst([`errors.${syncError}`]) ?? t('syncControl.error')}
        </p>
      )}
      {summarizeQueue(operations).pending > 0 && (
        <CollapsibleSection title={t('offlineNav.storage')}>
          <p>{t('offlineField.storageRisk')}</p>
        </CollapsibleSection>
      )}
    </>
  );
}
