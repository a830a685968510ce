import { useState } from 'react';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { FieldActions } from '../workspace/useFieldActions.ts';
import { QueueItemCard } from './QueueItemCard.tsx';

interface Props extends Pick<FieldActions, 'isBusy' | 'runFieldAction'> {
  readonly tab: 'queue' | 'conflicts';
  readonly operations: readonly QueuedOperation[];
  readonly packages: readonly StoredPackage[];
}

/** Everything recorded on this device, or only what somebody has to look at, in the order of recording. */
export function QueueTab({ tab, operations, ...cardProps }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const listed =
    tab === 'queue'
      ? operations
      : operations.filter((operation) => classifyOperation(operation).showInConflictsTab);
  return (
    <section className="queue-list">
      <h1>{t(`offlineField.tabs.${tab}`)}</h1>
      {listed.length === 0 && (
        <p role="status">{t(tab === 'queue' ? 'ui339.empty' : 'offlineField.noActiveConflicts')}</p>
      )}
      {listed.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map((operation) => (
        <QueueItemCard key={operation.wire.operationId} operation={operation} {...cardProps} />
      ))}
      <Pagination page={page} total={listed.length} onPage={setPage} />
    </section>
  );
}
