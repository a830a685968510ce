import { useState } from 'react';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { FieldActions } from '../workspace/useFieldActions.ts';
import type { FieldDevice } from '../workspace/useFieldDevice.ts';
import { QueueItemCard } from './QueueItemCard.tsx';

interface Props
  extends Pick<FieldActions, 'isBusy' | 'runFieldAction'>,
    Pick<FieldDevice, 'packages' | 'operations' | 'isRead' | 'errorCode'> {
  readonly tab: 'queue' | 'conflicts';
}

/** Everything recorded on this device, or only what somebody has to look at, in the order of recording. */
export function QueueTab({ tab, operations, isRead, errorCode, packages, isBusy, runFieldAction }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const listed =
    tab === 'queue'
      ? operations
      : operations.filter((operation) => classifyOperation(operation).showInConflictsTab);
  return (
    <section className="queue-list">
      {/* The tab above says it to whoever sees it. */}
      <h1 className="read-out">{t(`offlineField.tabs.${tab}`)}</h1>
      {!isRead && errorCode === undefined && <LoadingState />}
      {isRead && listed.length === 0 && (
        <p role="status">{t(tab === 'queue' ? 'ui339.empty' : 'offlineField.noActiveConflicts')}</p>
      )}
      {listed.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map((operation) => (
        <QueueItemCard
          key={operation.wire.operationId}
          {...{ operation, packages, isBusy, runFieldAction }}
        />
      ))}
      <Pagination page={page} total={listed.length} onPage={setPage} />
    </section>
  );
}
