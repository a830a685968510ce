import { useState } from 'react';
import type { EngineeringHistoryEntry } from '../../core/contracts/engineeringReview.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** Who has changed what in the engineering review. */
export function ReviewHistory({ history }: { readonly history: readonly EngineeringHistoryEntry[] }) {
  const { t, locale } = useTexts();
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
          <li key={entry.id}>
            <div className="grow">
              <div className="heading">
                <b>{entry.summary}</b>
                <time dateTime={entry.timestamp} className="soft">
                  {formatDateTime(entry.timestamp, locale)}
                </time>
              </div>
              <small>
                {entry.objectLabel} · v{entry.version} · {entry.previousErrorCount} → {entry.nextErrorCount}
                {entry.actorName && ` · ${entry.actorName}`}
              </small>
            </div>
          </li>
        ))}
      </ol>
      <Pagination page={page} total={history.length} onPage={setPage} isEmpty={shown.length === 0} />
    </section>
  );
}
