import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { type ApiPath, apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { HistoryPage } from '../../core/contracts/history.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ChangeValue } from './ChangeValue.tsx';
import { HistoryRow } from './HistoryRow.tsx';
import { hideSecrets } from './hideSecrets.ts';
import { nameAction } from './nameAction.ts';

interface Props {
  readonly projectId: string;
  /** Pass at most one of these ids. Without any, the panel shows the history of the whole project. */
  readonly kvzId?: string;
  readonly muffeId?: string;
  readonly schachtId?: string;
  readonly popId?: string;
}

/** The history of an object: who changed what and when. */
export function HistoryPanel(props: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const path = withQuery(historyPath(props), { page });
  const history = useQuery({
    ...readQuery(queryKeys.history(path), path, HistoryPage),
    placeholderData: keepPreviousData,
  });
  return (
    <section className="panel">
      <h2>{t('history')}</h2>
      <PagedList
        query={history}
        page={page}
        onPage={setPage}
        empty={<p className="soft">{t('noHistory')}</p>}
      >
        {(entries) => (
          <ul className="rows">
            {entries.map(({ id, action, actor, createdAt, changes }) => (
              <HistoryRow
                key={id}
                title={nameAction(action, t('updatedAt'))}
                person={actor.name}
                date={createdAt}
                details={changes == null ? undefined : () => <ChangeValue value={hideSecrets(changes)} />}
              />
            ))}
          </ul>
        )}
      </PagedList>
    </section>
  );
}

function historyPath({ projectId, kvzId, muffeId, schachtId, popId }: Props): ApiPath {
  if (popId) return apiPath`/projects/${projectId}/pops/${popId}/history`;
  if (muffeId || schachtId) {
    return withQuery(apiPath`/projects/${projectId}/network-history`, { muffeId, schachtId });
  }
  return withQuery(apiPath`/projects/${projectId}/history`, { kvzId });
}
