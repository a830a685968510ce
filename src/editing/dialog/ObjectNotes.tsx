import type { ObjectEditInfo } from '../../core/contracts/editing.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { describeDifference, nameField } from './nameFieldValue.ts';

interface Props {
  readonly info: ObjectEditInfo;
  readonly withoutNote: boolean;
}

/** The notes about an object, and the correction that takes effect once a plan is approved. */
export function ObjectNotes({ info, withoutNote }: Props) {
  const { t, locale } = useTexts();
  const { row, choices } = info;
  const names = { row, choices, labels: {}, locale };
  const { changes, before = {} } = row.pendingChanges ?? {};
  return (
    <>
      {row.description && <p className="written">{row.description}</p>}
      {row.note && !withoutNote && <p className="written">{row.note}</p>}
      {changes && (
        <div className="work-warning">
          <p>{t('editing.pendingChange')}</p>
          {Object.entries(changes).map(([field, value]) => (
            <p key={field}>
              {nameField(field)}: {describeDifference({ field, before: before[field], after: value }, names)}
            </p>
          ))}
        </div>
      )}
    </>
  );
}
