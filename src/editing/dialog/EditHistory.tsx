import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { ObjectEditInfo } from '../../core/contracts/editing.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { HistoryRow } from '../history/HistoryRow.tsx';
import { nameAction } from '../history/nameAction.ts';
import type { EditedObject } from './editObject.ts';
import { describeDifference, nameField, nameFieldValue, type ValueNames } from './nameFieldValue.ts';
import { type ReadEntry, readHistory } from './readHistory.ts';

interface Props {
  readonly object: EditedObject;
  readonly info: ObjectEditInfo;
  readonly names: ValueNames;
  readonly isBusy: boolean;
  readonly onReviewed: (reportId: string) => void;
  /** Called before a link opens another page. */
  readonly onLeave: () => void;
}

/** The history of an object: who changed what, when and why, and the outcome of error reports. */
export function EditHistory({ object, info, names, isBusy, onReviewed, onLeave }: Props) {
  const { t } = useTexts();
  const { projectId, kind, id } = object;
  const entries = readHistory(object, info);
  return (
    <div className="edit-history">
      <p>{t(info.manual ? 'editing.manual' : 'editing.noCorrection')}</p>
      <OriginalValues info={info} names={names} />
      <Link to={`/projects/${projectId}?tab=history&entityId=${id}&entityType=${kind}`} onClick={onLeave}>
        {t('stage322.fullHistory')}
      </Link>
      {entries.length === 0 && <EmptyState title={t('noHistory')} />}
      <ol className="rows">
        {entries.map((entry) => (
          <Entry key={entry.id} entry={entry} names={names} onLeave={onLeave}>
            {entry.isOpenReport && info.canEdit && (
              <button type="button" onClick={() => onReviewed(entry.id)} {...ariaDisabledWhile(isBusy)}>
                {t('editing.markReviewed')}
              </button>
            )}
          </Entry>
        ))}
      </ol>
    </div>
  );
}

function OriginalValues({ info, names }: Pick<Props, 'info' | 'names'>) {
  const { t } = useTexts();
  const original = info.manual?.original ?? info.row.original;
  if (!original) return null;
  const fields = Object.entries(original).filter(([field]) => field in info.row);
  return (
    <CollapsibleSection title={t('editing.original')}>
      <FactList
        facts={fields.map(
          ([field, value]) => [nameField(field), nameFieldValue(field, value, names)] as const,
        )}
      />
    </CollapsibleSection>
  );
}

interface EntryProps extends Pick<Props, 'names' | 'onLeave'> {
  readonly entry: ReadEntry;
  /** Buttons for what remains to be done about the entry. */
  readonly children: ReactNode;
}

function Entry({ entry, names, onLeave, children }: EntryProps) {
  const { t, tFirst } = useTexts();
  const { action, actor, createdAt, reason, planRoute, isProposed, report, differences } = entry;
  const status = tFirst([`stage322.reportStatus.${entry.reportStatus}`]);
  return (
    <HistoryRow
      title={status ? `${nameAction(action, action)} · ${status}` : nameAction(action, action)}
      person={actor.name}
      date={createdAt}
      details={
        differences.length > 0
          ? () => (
              <FactList
                facts={differences.map(
                  (line) => [nameField(line.field), describeDifference(line, names)] as const,
                )}
              />
            )
          : undefined
      }
    >
      {reason && <p className="written">{reason}</p>}
      {report && (
        <p className="written">
          {nameField(report.field)}: {report.incorrect} → {report.suggested}
          {'\n'}
          {report.comment}
        </p>
      )}
      {isProposed && <p className="soft">{t('editing.correctionProposed')}</p>}
      {planRoute && (
        <Link to={planRoute} onClick={onLeave}>
          {t('editing.openRevision')}
        </Link>
      )}
      {children}
    </HistoryRow>
  );
}
