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

/** Everything recorded on this device, or only what somebody has to look at, in the order of recording. */
export function QueueTab({ tab, operations, isRead, errorCode, packages, isBusy, runFieldAction }: Props) {
  const { t } = useTexts();
  const { hash, key: visit } = useLocation();
  // What a link has led to. It stays in sight whatever becomes of it.
  const isAsked = ({ wire }: QueuedOperation) => wire.operationId === hash.slice(1);
  const [turned, setTurned] = useState<{ readonly page: number; readonly visit: string }>();
  const listed =
    tab === 'queue'
      ? operations
      : operations.filter(
          (operation) => classifyOperation(operation).showInConflictsTab || isAsked(operation),
        );
  const pageOfAsked = Math.floor(Math.max(0, listed.findIndex(isAsked)) / PAGE_SIZE) + 1;
  // The next link leads to its own entry, wherever the list was left.
  const page = turned?.visit === visit ? turned.page : pageOfAsked;
  const shown = cutPage(listed, page).items;
  return (
    <section className="queue-list">
      {/* The tab above says it to whoever sees it. */}
      <h1 className="read-out">{t(`offlineField.tabs.${tab}`)}</h1>
      {!isRead && errorCode === undefined && <LoadingState />}
      {isRead && listed.length === 0 && (
        <p role="status">{t(tab === 'queue' ? 'ui339.empty' : 'offlineField.noActiveConflicts')}</p>
      )}
      {shown.map((operation) => {
        const { operationId } = operation.wire;
        const card = (
          <QueueItemCard key={operationId} {...{ operation, operations, packages, isBusy, runFieldAction }} />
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
