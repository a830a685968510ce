import { type Dispatch, type FormEvent, type SetStateAction, useState } from 'react';
import type { ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { isReason } from '../../editing/reason/isReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useImportInput } from '../shared/useImportInput.ts';
import { addExcelRow } from '../wizard/workbookClient.ts';
import { fetchLastRows } from './lastRows.ts';
import { pageAfter, type RowView, showRows } from './rowView.ts';
import type { WorkbookWrites } from './useWorkbookWrites.ts';

interface Props {
  readonly session: ImportSession;
  readonly page: ExcelRowPage;
  readonly view: RowView;
  readonly onView: Dispatch<SetStateAction<RowView>>;
  readonly writes: WorkbookWrites;
}

interface NewRow {
  /** By column letter. */
  readonly values: Readonly<Record<string, string>>;
  readonly reason: string;
}

/** Adds a row that is missing in the workbook. */
export function AddRowForm({ session, page, view, onView, writes }: Props) {
  const { t } = useTexts();
  const { sheet, search } = view;
  const [newRow, setRow, forgetSent] = useImportInput<NewRow>(
    `new-row:${sheet}`,
    () => ({ values: {}, reason: '' }),
    (row) => listTyped(row).length > 0 || row.reason.trim() !== '',
  );
  const { values, reason } = newRow;
  const typed = listTyped(newRow);
  const canSave = writes.canWrite && typed.length > 0 && isReason(reason);
  const close = () => onView({ ...view, isAdding: false });
  const [isSaving, setIsSaving] = useState(false);
  const form = useFocusOnMount<HTMLFormElement>();
  useReturningFocus(form, isSaving);
  /** The first value of the row that was just saved, if the user was already entering another one. */
  const [addedName, setAddedName] = useState<string>();

  async function save(event: FormEvent) {
    event.preventDefault();
    if (!canSave) return;
    const cells = Object.fromEntries(typed);
    setIsSaving(true);
    setAddedName(undefined);
    await writes.write(
      'projectImport.excel.rowAdded',
      (id, state) => addExcelRow(id, { ...state, sheet, cells, reason: reason.trim() }),
      () => (forgetSent() ? showNewRow(false) : setAddedName(typed[0]?.[1])),
    );
    setIsSaving(false);
  }

  async function showNewRow(isAdding: boolean) {
    // The search limits `totalRows`, so the page with the new row has to be fetched.
    const end = search ? await fetchLastRows(session.sessionId, sheet).catch(() => undefined) : undefined;
    const offset = end?.offset ?? pageAfter(page.totalRows);
    // The user may have opened something else in the meantime.
    onView((latest) =>
      latest.isAdding && latest.sheet === sheet
        ? {
            ...showRows(latest, { search: '', offset }),
            isAdding,
            hasOpener: latest.hasOpener,
            // Brings the new row into view.
            opening: latest.opening + 1,
          }
        : latest,
    );
  }

  return (
    <form
      className="stack import-new-row"
      ref={form}
      tabIndex={-1}
      inert={isSaving}
      onSubmit={(event) => void save(event)}
    >
      <p className="soft">{t('projectImport.excel.adminCreatedNotice')}</p>
      <div className="fields">
        {page.editableColumns.map(
          (letter) =>
            page.headers[letter] && (
              <TextField
                key={letter}
                label={`${letter} · ${page.headers[letter]}`}
                maxLength={1000}
                value={values[letter] ?? ''}
                onChange={({ target }) => setRow({ values: { ...values, [letter]: target.value }, reason })}
              />
            ),
        )}
        <TextField
          label={t('projectImport.excel.addReason')}
          maxLength={500}
          hint={isReason(reason) ? undefined : t('projectImport.conflicts.reasonMinError')}
          value={reason}
          onChange={({ target }) => setRow({ values, reason: target.value })}
        />
      </div>
      {addedName !== undefined && (
        <p role="status" className="done-note">
          {t('lateSuccess.created', { name: addedName })}{' '}
          <button type="button" onClick={() => void showNewRow(true)}>
            {t('lateSuccess.open')}
          </button>
        </p>
      )}
      <div className="actions">
        <RunButton type="submit" className="primary" disabled={!canSave}>
          {t(addedName === undefined ? 'projectImport.excel.save' : 'lateSuccess.createAnother')}
        </RunButton>
        <button type="button" onClick={close}>
          {t('projectImport.excel.cancel')}
        </button>
      </div>
    </form>
  );
}

function listTyped({ values }: Pick<NewRow, 'values'>) {
  return Object.entries(values).filter(([, value]) => value.trim() !== '');
}
