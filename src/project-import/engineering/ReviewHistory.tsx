import { useState } from 'react';
import type { EngineeringHistoryEntry } from '../../core/contracts/engineeringReview.ts';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { HistoryRow } from '../../editing/history/HistoryRow.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** Lists the changes made in the engineering review, and by whom. */
export function ReviewHistory({ history }: { readonly history: readonly EngineeringHistoryEntry[] }) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const shown = cutPage(history, page).items;
  return (
    <section className="panel">
      <h3>
        {t('projectImport.engineering.tabs.history')} ({history.length})
      </h3>
      {history.length === 0 && <p className="soft">{t('projectImport.engineering.noHistoryYet')}</p>}
      <ol className="rows">
        {shown.map((entry) => (
          <HistoryRow
            key={entry.id}
            title={entry.summary}
            person={entry.actorName}
            date={entry.timestamp}
            place={
              <small>
                {entry.objectLabel} · v{entry.version} · {entry.previousErrorCount} → {entry.nextErrorCount}
              </small>
            }
          />
        ))}
      </ol>
      <Pagination page={page} total={history.length} onPage={setPage} isEmpty={shown.length === 0} />
    </section>
  );
}
