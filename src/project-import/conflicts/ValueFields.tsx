import type { UniversalConflict } from '../../core/contracts/importWorkbook.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { type DecisionFields, sheetRowLimits } from './describeDecision.ts';

interface Props {
  readonly conflict: UniversalConflict;
  readonly fields: DecisionFields;
  readonly edit: (change: Partial<DecisionFields>) => void;
  readonly onOpenSourceRow: (sheet: string, row?: number, column?: string) => void;
}

/** Fields to choose a cell of the workbook and to enter its new value. */
export function ValueFields({ conflict, fields, edit, onOpenSourceRow }: Props) {
  const { t } = useTexts();
  const [source] = conflict.sourceRows;
  return (
    <>
      {source && (
        <button type="button" onClick={() => onOpenSourceRow(source.sheet, source.row, source.column)}>
          {t('projectImport.conflicts.openInSourceEditor')}
        </button>
      )}
      <div className="import-cell">
        <TextField
          label={t('projectImport.excel.sheet')}
          autoComplete="off"
          value={fields.sheet}
          onChange={({ target }) => edit({ sheet: target.value })}
        />
        <DecimalField
          label={t('projectImport.excel.row')}
          limits={sheetRowLimits}
          value={fields.row}
          onChange={(row) => edit({ row })}
        />
        <TextField
          label={t('projectImport.conflicts.columnLabel')}
          maxLength={1}
          autoComplete="off"
          value={fields.column}
          onChange={({ target }) => edit({ column: target.value.toUpperCase() })}
        />
        <TextField
          label={t('projectImport.excel.newValue')}
          autoComplete="off"
          value={fields.value}
          onChange={({ target }) => edit({ value: target.value })}
        />
      </div>
      <label>
        <input
          type="checkbox"
          checked={fields.syncDependentPopEvs}
          onChange={({ target }) => edit({ syncDependentPopEvs: target.checked })}
        />
        <span>{t('projectImport.conflicts.syncDependentPopLabel')}</span>
      </label>
    </>
  );
}
