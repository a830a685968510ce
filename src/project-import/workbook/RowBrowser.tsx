import { Plus } from 'lucide-react';
import { useEffect, useMemo, useRef } from 'react';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { removeExcelRow } from '../wizard/workbookClient.ts';
import { AddRowForm } from './AddRowForm.tsx';
import { BackToTask } from './BackToTask.tsx';
import { explainCell } from './explainCell.ts';
import { RowPager } from './RowPager.tsx';
import { readIssueDetails } from './readIssueDetails.ts';
import { chooseSheet, pageAfter, type RowView, showRows } from './rowView.ts';
import { SourceRow } from './SourceRow.tsx';
import type { SourceRowsProps } from './SourceRows.tsx';
import { isUniversalSheet } from './sheetNames.ts';
import { useSourceRows } from './useSourceRows.ts';

/** Shows the rows of one sheet, a page at a time. */
export function RowBrowser({
  session,
  sheets,
  writes,
  view,
  onView,
  forms,
  onBack,
  onLeave,
}: SourceRowsProps) {
  const { t } = useTexts();
  const { sheet, search, offset, onlyRows, isAdding, opening } = view;
  const isWholeSheet = onlyRows.length === 0;
  const { data, isCurrent, error, reload } = useSourceRows(session, view);
  // The previous sheet's rows aren't shown while the new ones are loading.
  const page = data?.sheet === sheet ? data.page : undefined;
  const canWrite = writes.canWrite && isCurrent;
  const { errors, warnings, infos } = session;
  // If two rows have the same id, each needs a different correction, so they can't be corrected together.
  const areRivals = errors.some((issue) => {
    const { sheet: place, rivalRow } = readIssueDetails(issue);
    return place === sheet && rivalRow !== undefined && onlyRows.includes(rivalRow);
  });
  const problems = useMemo(
    () =>
      explainCell([...errors, ...warnings, ...infos], sheets, { sheet, row: view.row, column: view.column }),
    [errors, warnings, infos, sheets, sheet, view.row, view.column],
  );
  // The row may be missing, and not all columns can be corrected.
  const hasCellForm =
    page?.rows.some(({ row }) => row === view.row) &&
    page.editableColumns.some((column) => column === view.column);
  const list = useFocusOnOpening(isCurrent ? opening : 0, hasCellForm || isAdding);

  // The last page may have disappeared, because its only row was removed.
  const lastPage = page && isCurrent && isWholeSheet ? pageAfter(Math.max(0, page.totalRows - 1)) : offset;
  useEffect(() => {
    if (offset > lastPage) onView(showRows(view, { offset: lastPage }));
  });

  function show(next: RowView) {
    writes.forgetOutcome();
    onView(next);
  }

  /**
   * Leaves an open cell. A form for a new row stays open, so that the user can look something up in the meantime.
   */
  function leaveCell(next: RowView) {
    if (isAdding) show(next);
    else forms.askBefore(() => show(next));
  }

  function chooseCell(row: number, column: string) {
    forms.askBefore(() => show({ ...view, row, column, isAdding: false }));
  }

  function closeCell() {
    forms.askBefore(() => {
      show({ ...view, column: undefined });
      if (view.hasOpener) onBack();
    });
  }

  function removeRow(row: number) {
    void writes.write(
      'projectImport.excel.rowRemoved',
      (id, state) => removeExcelRow(id, { ...state, sheet, row }),
      () =>
        // The user may have opened other rows in the meantime.
        onView((latest) =>
          latest.sheet === sheet && latest.row === row ? showRows(latest, { offset }) : latest,
        ),
    );
  }

  return (
    <>
      <div className="import-row-tools">
        <label>
          {t('projectImport.excel.sheet')}
          <select
            value={sheet}
            onChange={({ target }) => {
              const chosen = sheets.find((name) => name === target.value) ?? sheet;
              forms.askBefore(() => show(chooseSheet(view, chosen)));
            }}
          >
            {sheets.map((name) => (
              <option key={name}>{name}</option>
            ))}
          </select>
        </label>
        <DebouncedSearchField
          label={t('projectImport.excel.search')}
          value={search}
          onChange={(typed) => leaveCell(showRows(view, { search: typed }))}
        />
        {!isWholeSheet && (
          <button type="button" onClick={() => leaveCell(showRows(view, {}))}>
            {t('projectImport.excel.allRows')}
          </button>
        )}
        {page && isUniversalSheet(sheet) && (
          <RunButton
            aria-expanded={isAdding}
            disabled={!writes.canWrite}
            onClick={() => forms.askBefore(() => show({ ...view, column: undefined, isAdding: !isAdding }))}
          >
            <Plus size={20} aria-hidden /> {t('projectImport.excel.addRow')}
          </RunButton>
        )}
      </div>
      {page && isAdding && (
        <AddRowForm
          key={sheet}
          session={session}
          page={page}
          view={view}
          onView={onView}
          writes={{ ...writes, canWrite }}
        />
      )}
      {error && <ErrorState error={error} onRetry={reload} ownTexts="projectImport.errors" />}
      {!isCurrent && !error && writes.online && <LoadingIndicator label={t('projectImport.excel.loading')} />}
      {view.hasOpener && (
        <div className="actions">
          <BackToTask onPress={onLeave} />
        </div>
      )}
      {page && (
        <div ref={list} tabIndex={-1} key={opening} className="import-source-rows">
          {page.rows.length === 0 && <EmptyState isNarrowed={search !== ''} />}
          {page.rows.map((row) => (
            <SourceRow
              key={row.row}
              row={row}
              page={page}
              sheet={sheet}
              isOpen={row.row === view.row}
              column={row.row === view.row ? view.column : undefined}
              problems={problems}
              askedRows={row.row === view.row && !isWholeSheet && !areRivals ? page.rows : []}
              writes={{ ...writes, canWrite }}
              onChoose={(column) => chooseCell(row.row, column)}
              onClose={closeCell}
              onRemove={() => removeRow(row.row)}
            />
          ))}
        </div>
      )}
      {page && isWholeSheet && (
        <RowPager
          offset={offset}
          total={page.totalRows}
          onOffset={(next) => leaveCell(showRows(view, { offset: next }))}
        />
      )}
    </>
  );
}

/** Focuses the rows each time they are opened from elsewhere on the page, unless a form takes the focus. */
function useFocusOnOpening(opening: number, hasForm: boolean) {
  const target = useRef<HTMLDivElement>(null);
  const lastOpening = useRef(0);
  useEffect(() => {
    if (opening === 0 || opening === lastOpening.current) return;
    lastOpening.current = opening;
    if (!hasForm) target.current?.focus();
  }, [opening, hasForm]);
  return target;
}
