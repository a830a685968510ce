import { useState } from 'react';
import { useLocation } from 'react-router';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { FieldActions } from '../workspace/useFieldActions.ts';
import type { FieldDevice } from '../workspace/useFieldDevice.ts';
import { AskedEntry } from './AskedEntry.tsx';
import { QueueItemCard } from './QueueItemCard.tsx';

interface Props
  extends Pick<FieldActions, 'isBusy' | 'runFieldAction'>,
    Pick<FieldDevice, 'packages' | 'operations' | 'isRead' | 'errorCode'> {
  readonly tab: 'queue' | 'conflicts';
}

/** Everything recorded on this device, or only what needs attention, in the order of recording. */
export function QueueTab({ tab, operations, isRead, errorCode, packages, isBusy, runFieldAction }: Props) {
  const { t } = useTexts();
  const { hash, key: visit } = useLocation();
  // Whether a link has led to the operation. The operation then stays listed, even if it no longer needs attention.
  const isAsked = ({ wire }: QueuedOperation) => wire.operationId === hash.slice(1);
  const [turned, setTurned] = useState<{ readonly page: number; readonly visit: string }>();
  const listed =
    tab === 'queue'
      ? operations
      : operations.filter(
          (operation) => classifyOperation(operation).showInConflictsTab || isAsked(operation),
        );
  const pageOfAsked = Math.floor(Math.max(0, listed.findIndex(isAsked)) / PAGE_SIZE) + 1;
  // A new visit shows the page with the linked entry, even if the user had turned to another page before.
  const page = turned?.visit === visit ? turned.page : pageOfAsked;
  const shown = cutPage(listed, page).items;
  return (
    <section className="queue-list">
      {/* For screen readers only: the selected tab above already shows the name. */}
      <h1 className="read-out">{t(`offlineField.tabs.${tab}`)}</h1>
      {!isRead && errorCode === undefined && <LoadingState />}
      {isRead && listed.length === 0 && (
        <p role="status">{t(tab === 'queue' ? 'ui339.empty' : 'offlineField.noActiveConflicts')}</p>
      )}
      {shown.map((operation) => {
        const { operationId } = operation.wire;
        const card = (
          <QueueItemCard
            key={operationId}
            operation={operation}
            operations={operations}
            packages={packages}
            isBusy={isBusy}
            runFieldAction={runFieldAction}
          />
        );
        if (!isAsked(operation)) return card;
        return (
          <AskedEntry key={`${operationId} ${visit}`} operation={operation} packages={packages}>
            {card}
          </AskedEntry>
        );
      })}
      <Pagination
        page={page}
        total={listed.length}
        onPage={(next) => setTurned({ page: next, visit })}
        isEmpty={isRead && shown.length === 0}
      />
    </section>
  );
}
