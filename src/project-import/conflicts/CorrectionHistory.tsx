import { useState } from 'react';
import type { RevisionHistoryEntry } from '../../core/contracts/importWorkbook.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useInfiniteScroll } from '../../core/ui/useInfiniteScroll.ts';
import { HistoryRow } from '../../editing/history/HistoryRow.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly entries: readonly RevisionHistoryEntry[];
}

const MOST_OPEN = 5;
const MOST_CHANGES = 6;

/** Lists all corrections of the workbook, whichever panel they were made in. */
export function CorrectionHistory({ entries }: Props) {
  const { t } = useTexts();
  const [isOpenAtFirst] = useState(entries.length > 0 && entries.length <= MOST_OPEN);
  return (
    <CollapsibleSection
      title={`${t('projectImport.conflicts.historyHeading')} (${entries.length})`}
      open={isOpenAtFirst}
      onDemand
    >
      <HistoryEntries entries={entries} />
    </CollapsibleSection>
  );
}

function HistoryEntries({ entries }: Props) {
  const { t } = useTexts();
  const [count, end] = useInfiniteScroll('');
  if (entries.length === 0) return <p className="soft">{t('projectImport.conflicts.historyEmpty')}</p>;
  return (
    <>
      <ul className="rows">
        {entries.slice(0, count).map((entry) => (
          <CorrectionRow key={entry.id} entry={entry} />
        ))}
      </ul>
      {entries.length > count && <span ref={end} />}
    </>
  );
}

function CorrectionRow({ entry }: { readonly entry: RevisionHistoryEntry }) {
  const { tFirst } = useTexts();
  const { actionKind, action, verificationLevel, objectLabel, actor, createdAt, reason } = entry;
  const name = actionKind
    ? (tFirst([`projectImport.conflicts.actionBadges.${actionKind}`]) ?? actionKind)
    : action;
  return (
    <HistoryRow
      title={verificationLevel ? `${name} [${verificationLevel}]` : name}
      person={actor && (actor.name || actor.login)}
      date={createdAt}
      place={objectLabel && <small>{objectLabel}</small>}
      details={() => <Changes entry={entry} />}
    >
      {reason && <p className="written">{reason}</p>}
    </HistoryRow>
  );
}

function Changes({ entry: { changes, revalidationResult } }: { readonly entry: RevisionHistoryEntry }) {
  const { t } = useTexts();
  const further = changes.length - MOST_CHANGES;
  return (
    <>
      <ul className="import-changes">
        {changes.slice(0, MOST_CHANGES).map((change, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a cell can be changed twice
          <li key={at}>{describeChange(change)}</li>
        ))}
        {further > 0 && <li>+{further}</li>}
      </ul>
      {revalidationResult && (
        <p className="soft">
          {t('projectImport.conflicts.historyRevalidation', {
            before: revalidationResult.previousErrorCount,
            after: revalidationResult.errorCount,
          })}
        </p>
      )}
    </>
  );
}

function describeChange(change: RevisionHistoryEntry['changes'][number]): string {
  const { sheet, row, field, oldValue, newValue } = change;
  const place = `${sheet ? `${sheet}!R${row}` : ''}${field ? ` (${field})` : ''}`.trim();
  return `${place && `${place}: `}${oldValue || '—'} → ${newValue || '—'}`;
}
