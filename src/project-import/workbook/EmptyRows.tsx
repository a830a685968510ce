import { useMutation } from '@tanstack/react-query';
import { Eraser, Undo2 } from 'lucide-react';
import type { CellEdit, EditedState, ExcelRow, ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { saveExcelCorrectionsBatch } from '../wizard/workbookClient.ts';
import { findReferences, type References } from './findReferences.ts';
import type { SheetName } from './sheetNames.ts';
import type { WorkbookWrites } from './useWorkbookWrites.ts';

interface Props {
  readonly sessionId: string;
  readonly sheet: SheetName;
  readonly page: ExcelRowPage;
  /** One row, or all that show. */
  readonly rows: readonly ExcelRow[];
  readonly writes: WorkbookWrites;
}

/** Empties rows that the project has no use for, asked once; what they held can be brought back. */
export function EmptyRows({ sessionId, sheet, page, rows, writes }: Props) {
  const { t } = useTexts();
  const { data, isPending, mutate, reset } = useMutation({
    mutationFn: () => findReferences(sessionId, sheet, rows),
    onError: writes.fail,
  });
  const filled = listFilled(rows, page);
  const emptying = filled.map((cell) => ({ ...cell, sheet, value: '' }));
  const restoring = listEmptied(rows, page).map((cell) => ({ ...cell, sheet }));
  const isEmpty = restoring.length > 0 && filled.every(({ value }) => value.trim() === '');
  if (!isEmpty && filled.length === 0) return null;
  const what = isEmpty ? 'restore' : 'empty';
  const name = t(`projectImport.excel.${what}${rows.length === 1 ? 'Row' : 'Rows'}`, { count: rows.length });

  async function save(edits: readonly CellEdit[]) {
    const describe = (id: string, state: EditedState) =>
      saveExcelCorrectionsBatch(id, { ...state, edits: [...edits], reason: name });
    await writes.write('projectImport.excel.saved', describe, reset);
    reset();
  }

  return (
    <>
      <RunButton
        disabled={!writes.canWrite || isPending}
        onClick={() => (isEmpty ? void save(restoring) : mutate())}
      >
        {isEmpty ? <Undo2 size={20} aria-hidden /> : <Eraser size={20} aria-hidden />} {name}
      </RunButton>
      {data && (
        <ConfirmDialog
          title={name}
          busy={writes.isBusy}
          onConfirm={() => void save(emptying)}
          onCancel={reset}
        >
          <p>
            {t('projectImport.excel.emptyRowsHint', { place: namePlace({ sheet, rows: rowNumbers(rows) }) })}
          </p>
          {data.length > 0 && (
            <p className="work-warning">
              {t('projectImport.excel.rowsReferredTo', { places: data.map(namePlace).join(' · ') })}
            </p>
          )}
        </ConfirmDialog>
      )}
    </>
  );
}

const MOST_ROWS = 12;

function namePlace({ sheet, rows }: References): string {
  return `${sheet} #${rows.slice(0, MOST_ROWS).join(', #')}${rows.length > MOST_ROWS ? '…' : ''}`;
}

function rowNumbers(rows: readonly ExcelRow[]): readonly number[] {
  return rows.map(({ row }) => row);
}

type Cell = Pick<CellEdit, 'row' | 'column' | 'value'>;

/**
 * Also what shows nothing: a formula without a stored result keeps its row as any text does. These come last, since the
 * first cell tells whether a change has arrived whose answer was lost.
 */
function listFilled(rows: readonly ExcelRow[], { editableColumns }: ExcelRowPage): readonly Cell[] {
  const cellsOfRows = rows.flatMap(({ row, cells }) =>
    editableColumns.flatMap((column) => {
      const value = cells[column];
      return value === undefined ? [] : { row, column, value };
    }),
  );
  const hasText = ({ value }: Cell) => value.trim() !== '';
  return [...cellsOfRows.filter(hasText), ...cellsOfRows.filter((cell) => !hasText(cell))];
}

/** What the cells held that are empty by a correction. */
function listEmptied(rows: readonly ExcelRow[], { corrections }: ExcelRowPage): readonly Cell[] {
  const numbers = new Set(rowNumbers(rows));
  return corrections.flatMap(({ row, column, value, originalValue }) =>
    numbers.has(row) && value.trim() === '' ? { row, column, value: originalValue } : [],
  );
}
