/*
 * Shows list components with a few sample cabinets: a table, cards, pagination, a checklist, a
 * collapsible section and the cable colours. The same sample rows feed the table and the cards, so
 * one change to them shows up in both. The only state held here is the page number, and the
 * checkboxes keep their own state in the browser. The colour dots come straight from the palette
 * that the application code exports, so a new palette entry appears without a change here.
 */
import { Camera, MessageSquare } from 'lucide-react';
import { useState } from 'react';
import { CablePalette } from '../../src/core/display/cableColors.ts';
import { CollapsibleSection } from '../../src/core/ui/CollapsibleSection.tsx';
import { CompletedFold } from '../../src/core/ui/CompletedFold.tsx';
import { DataTable } from '../../src/core/ui/DataTable.tsx';
import { EmptyState } from '../../src/core/ui/EmptyState.tsx';
import { ObjectCard } from '../../src/core/ui/ObjectCard.tsx';
import { Pagination } from '../../src/core/ui/Pagination.tsx';
import { ProgressBar } from '../../src/core/ui/ProgressBar.tsx';
import { StatusBadge } from '../../src/core/ui/StatusBadge.tsx';
import { useTexts } from '../../src/translations/useTexts.ts';

/**
 * The progress is a sample value of its own and is not calculated from the cassettes: 5 / 12 would
 * be about 42 percent, but the row says 67. Only the first two rows become cards, so the bars show
 * 67 and 100, while the null and the 50 are not drawn. The id is the React key of a card and must
 * stay unique.
 */
const cabinets = [
  { id: '12A07', address: 'Lindenallee 14', cassettes: '5 / 12', status: 'IN_PROGRESS', progress: 67 },
  { id: '12A08', address: 'Lindenallee 30', cassettes: '8 / 8', status: 'COMPLETED', progress: 100 },
  { id: '12A09', address: 'Am Markt 2', cassettes: '0 / 6', status: 'NOT_STARTED', progress: null },
  { id: '12A10', address: 'Schulweg 7', cassettes: '4 / 4', status: 'BLOCKED', progress: 50 },
];

/**
 * The page number only moves the pagination control, which starts at page 1 of a list said to have
 * 60 entries. The table shows the same four rows on each page.
 */
export function Lists() {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  return (
    <>
      <DataTable
        rows={cabinets}
        columns={[
          { label: t('kvz'), render: (row) => <b>{row.id}</b> },
          { label: t('address'), render: (row) => row.address },
          { label: t('installedCassettes'), render: (row) => row.cassettes },
          { label: t('status'), render: (row) => <StatusBadge status={row.status} /> },
        ]}
      />
      {cabinets.slice(0, 2).map((row) => (
        <ObjectCard key={row.id} title={row.id} description={row.address} to="?" status={row.status}>
          <ProgressBar value={row.progress} />
        </ObjectCard>
      ))}
      <Pagination page={page} total={60} onPage={setPage} />

      <section className="panel">
        <h2>{t('installationChecklist')}</h2>
        <ul className="rows">
          <ChecklistRow label={t('checklist.PIPES')} />
          <ChecklistRow label={t('checklist.END_CAPS')} />
          <ChecklistRow label={t('checklist.CABLE')} isPending />
        </ul>
        <CompletedFold completed label={t('checklist.GAS_STOPS')}>
          <p>{t('checklist.GAS_STOPS')}</p>
        </CompletedFold>
      </section>

      <CollapsibleSection title={t('history')}>
        <EmptyState title={t('noHistory')} />
      </CollapsibleSection>
      <section className="panel">
        <h2>{t('ui339.categories.cables')}</h2>
        <p className="actions">
          {Object.entries(CablePalette).map(([code, { hex, border }]) => (
            <span key={code}>
              <i className="cable-color-dot" style={{ background: hex, borderColor: border }} /> {code}
            </span>
          ))}
        </p>
      </section>
    </>
  );
}

/**
 * The checkbox is uncontrolled: a pending row starts ticked, but later clicks change neither the
 * property nor the badge.
 */
function ChecklistRow({
  label,
  isPending = false,
}: {
  /**
   * Also part of the names of the two icon buttons, which would otherwise sound the same in each
   * row to a screen reader.
   */
  readonly label: string;
  readonly isPending?: boolean;
}) {
  const { t } = useTexts();
  return (
    <li>
      <label className="check">
        <input type="checkbox" defaultChecked={isPending} />
        <span>
          {label}
          {isPending && <span className="badge pending">{t('compactWork.pending')}</span>}
        </span>
      </label>
      <button type="button" className="icon" aria-label={`${t('photos.add')}: ${label}`}>
        <Camera size={22} aria-hidden />
      </button>
      <button type="button" className="icon" aria-label={`${t('addComment')}: ${label}`}>
        <MessageSquare size={22} aria-hidden />
      </button>
    </li>
  );
}
