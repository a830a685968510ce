import { useState } from 'react';
import type { RevisionHistoryEntry } from '../../core/contracts/importWorkbook.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useGrowingList } from '../../core/ui/useGrowingList.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly entries: readonly RevisionHistoryEntry[];
}

const MOST_OPEN = 5;
const MOST_CHANGES = 6;

/** Everything that was corrected in the workbook, in whichever panel. */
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
  const [count, end] = useGrowingList('');
  if (entries.length === 0) return <p className="soft">{t('projectImport.conflicts.historyEmpty')}</p>;
  return (
    <>
      <ul className="rows import-corrections">
        {entries.slice(0, count).map((entry) => (
          <li key={entry.id}>
            <HistoryEntry entry={entry} />
          </li>
        ))}
      </ul>
      {entries.length > count && <span ref={end} />}
    </>
  );
}

function HistoryEntry({ entry }: { readonly entry: RevisionHistoryEntry }) {
  const { t, tFirst, locale } = useTexts();
  const { actionKind, action, verificationLevel, objectLabel, actor, createdAt, reason, changes } = entry;
  const further = changes.length - MOST_CHANGES;
  return (
    <div>
      <b>
        {actionKind ? (tFirst([`projectImport.conflicts.actionBadges.${actionKind}`]) ?? actionKind) : action}
        {verificationLevel && ` [${verificationLevel}]`}
        {objectLabel && ` · ${objectLabel}`}
      </b>
      <small>
        {actor && `${actor.name || actor.login} · `}
        {formatDateTime(createdAt, locale)}
      </small>
      {reason && <p>{reason}</p>}
      <ul>
        {changes.slice(0, MOST_CHANGES).map((change, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a cell can be changed twice
          <li key={at}>{describeChange(change)}</li>
        ))}
        {further > 0 && <li>+{further}</li>}
      </ul>
      {entry.revalidationResult && (
        <p className="soft">
          {t('projectImport.conflicts.historyRevalidation', {
            before: entry.revalidationResult.previousErrorCount,
            after: entry.revalidationResult.errorCount,
          })}
        </p>
      )}
    </div>
  );
}

function describeChange(change: RevisionHistoryEntry['changes'][number]): string {
  const { sheet, row, field, oldValue, newValue } = change;
  const place = `${sheet ? `${sheet}!R${row}` : ''}${field ? ` (${field})` : ''}`.trim();
  return `${place && `${place}: `}${oldValue || '—'} → ${newValue || '—'}`;
}
