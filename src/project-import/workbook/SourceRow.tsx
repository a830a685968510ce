import { Pencil } from 'lucide-react';
import { useState } from 'react';
import type { ExcelRow, ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CellForm } from './CellForm.tsx';
import { describeValue } from './describeValue.ts';
import type { SheetName } from './sheetNames.ts';
import type { LabelledRow } from './useSourceRows.ts';
import type { WorkbookWrites } from './useWorkbookWrites.ts';

const LONGEST_TITLE = 100;

interface Props {
  readonly row: LabelledRow;
  readonly page: ExcelRowPage;
  readonly sheet: SheetName;
  readonly isOpen: boolean;
  /** The column of the cell that is being corrected. */
  readonly column: string | undefined;
  /** Errors in that cell. */
  readonly problems: readonly string[];
  /** The rows that were opened together, or an empty list. */
  readonly askedRows: readonly ExcelRow[];
  readonly writes: WorkbookWrites;
  readonly onChoose: (column: string) => void;
  readonly onClose: () => void;
  readonly onRemove: () => void;
}

export function SourceRow(props: Props) {
  const { row, page, sheet, isOpen, column, problems, askedRows, writes } = props;
  const { onChoose, onClose, onRemove } = props;
  const { t } = useTexts();
  // Only the initial state: afterwards the user opens and closes the row.
  const [startsOpen] = useState(isOpen);
  const title = Object.values(row.cells).find((value) => value.trim() !== '') ?? '—';
  const isAdded = page.addedRows.some((added) => added.row === row.row);
  return (
    <CollapsibleSection
      onDemand
      open={startsOpen}
      title={
        <span>
          {t('projectImport.excel.row')} {row.row} · {title.slice(0, LONGEST_TITLE)}{' '}
          {isAdded && <span className="badge">{t('projectImport.excel.adminCreated')}</span>}
        </span>
      }
    >
      <ul className="import-cells">
        {page.editableColumns.map((letter) => (
          <li key={letter} className={letter === column ? 'is-open' : undefined}>
            <button type="button" aria-pressed={letter === column} onClick={() => onChoose(letter)}>
              <small>
                {letter} · {page.headers[letter] ?? letter}
              </small>
              <span>{describeValue(row.cells[letter], row)}</span>
              <Pencil size={18} aria-hidden />
            </button>
            {letter === column && (
              <CellForm
                row={row}
                column={letter}
                page={page}
                sheet={sheet}
                problems={problems}
                askedRows={askedRows}
                writes={writes}
                onClose={onClose}
              />
            )}
          </li>
        ))}
      </ul>
      {isAdded && (
        <RunButton disabled={!writes.canWrite} onClick={onRemove}>
          {t('projectImport.excel.removeAddedRow')}
        </RunButton>
      )}
    </CollapsibleSection>
  );
}
