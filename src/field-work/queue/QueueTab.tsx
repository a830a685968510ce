import { useState } from 'react';
import { useLocation } from 'react-router';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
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
  const [chosenPage, setChosenPage] = useState<number>();
  // What a link has led to.
  const askedId = useLocation().hash.slice(1);
  const listed =
    tab === 'queue'
      ? operations
      : operations.filter((operation) => classifyOperation(operation).showInConflictsTab);
  const askedIndex = listed.findIndex(({ wire }) => wire.operationId === askedId);
  const page = chosenPage ?? Math.floor(Math.max(0, askedIndex) / PAGE_SIZE) + 1;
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
        const card = <QueueItemCard key={operationId} {...{ operation, packages, isBusy, runFieldAction }} />;
        if (operationId !== askedId) return card;
        return (
          <AskedEntry key={operationId} operation={operation} packages={packages}>
            {card}
          </AskedEntry>
        );
      })}
      <Pagination
        page={page}
        total={listed.length}
        onPage={setChosenPage}
        isEmpty={isRead && shown.length === 0}
      />
    </section>
  );
}
