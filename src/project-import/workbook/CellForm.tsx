import { X } from 'lucide-react';
import { useRef, useState } from 'react';
import type { CellEdit, ExcelRow, ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import { type DecimalLimits, readDecimal } from '../../core/display/decimals.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { isReason } from '../../editing/reason/isReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useEdits } from '../shared/useEdits.ts';
import { saveExcelCorrection, saveExcelCorrectionsBatch } from '../wizard/workbookClient.ts';
import { CELL_PRESETS } from './cellPresets.ts';
import { describeValue } from './describeValue.ts';
import type { SheetName } from './sheetNames.ts';
import type { LabelledRow } from './useSourceRows.ts';
import type { WorkbookWrites } from './useWorkbookWrites.ts';

const panelNumbers: DecimalLimits = { min: 1, max: 999_999, places: 0 };

interface Props {
  readonly row: LabelledRow;
  readonly column: string;
  readonly page: ExcelRowPage;
  readonly sheet: SheetName;
  readonly problems: readonly string[];
  /** The rows that were opened together. They mostly contain the same error, so they can be corrected together. */
  readonly askedRows: readonly ExcelRow[];
  readonly writes: WorkbookWrites;
  readonly onClose: () => void;
}

/** Corrects one cell, or undoes its correction. */
export function CellForm(props: Props) {
  const { column, page, sheet, problems, askedRows, writes, onClose } = props;
  const { row, cells } = props.row;
  const { t } = useTexts();
  const isHere = (cell: { readonly row: number; readonly column: string }) =>
    cell.row === row && cell.column === column;
  const correction = page.corrections.find(isHere);
  const suggestion = page.suggestions.find(isHere);
  const header = page.headers[column] ?? column;
  const presets = CELL_PRESETS[header];
  const hasPanel = sheet === 'Карта сварки (Модули)' && column === 'J';

  // The saved value is shown until the rows have been fetched again.
  const [saved, setSaved] = useState<{ readonly over: ExcelRowPage; readonly value: string }>();
  const stored = saved?.over === page ? saved.value : (cells[column] ?? '');
  const form = useEdits(`cell:${sheet}:${row}:${column}`, { value: stored, reason: '', panelNumber: '' });
  const { value, reason, panelNumber } = form.fields;
  const panel = readDecimal(panelNumber, panelNumbers);
  const isSuggested = suggestion !== undefined && value === stored;

  const alike = askedRows.filter((other) => (other.cells[column] ?? '') === (cells[column] ?? ''));
  const suggestions = page.suggestions.filter(
    (other) => other.column === column && askedRows.some((asked) => asked.row === other.row),
  );
  // A change of several cells needs a reason, a single correction doesn't.
  const lacksReason = !isReason(reason);
  const reasonHint = lacksReason && t('projectImport.conflicts.reasonMinError');
  const hasSuggestions = suggestion !== undefined && suggestions.length > 1;

  function send(next: string, describe: Parameters<WorkbookWrites['write']>[1]) {
    if (!writes.canWrite) return;
    void writes.write('projectImport.excel.saved', describe, () => {
      setSaved({ over: page, value: next });
      form.forgetSent();
    });
  }

  function save(next: string) {
    if (panel === 'invalid') return;
    const correction = {
      sheet,
      row,
      column,
      value: next,
      ...(panel !== null && { panelNumber: panel }),
      ...(reason.trim() && { reason: reason.trim() }),
    };
    send(next, (id, state) => saveExcelCorrection(id, { ...state, ...correction }));
  }

  function saveRows(next: string, cellsOfRows: readonly Pick<CellEdit, 'row' | 'value'>[]) {
    const edits = cellsOfRows.map((cell) => ({ sheet, row: cell.row, column, value: cell.value }));
    send(next, (id, state) => saveExcelCorrectionsBatch(id, { ...state, edits, reason: reason.trim() }));
  }

  /** The cancel button discards the unsaved input. If there is none, it undoes the stored correction. */
  const discarded = value === stored ? 'correction' : 'input';
  const cancelButton = useRef<HTMLButtonElement>(null);
  useFocusWhenLost(cancelButton, discarded);
  function cancel() {
    if (discarded === 'input') form.forget();
    else if (correction) save(correction.originalValue);
  }

  return (
    <form
      className="import-cell-form"
      ref={useFocusOnMount<HTMLFormElement>()}
      tabIndex={-1}
      onSubmit={(event) => {
        event.preventDefault();
        save(value);
      }}
    >
      <header className="import-editor-head">
        <h3>
          {sheet} · {t('projectImport.excel.row')} {row} ·{' '}
          {header === column ? column : `${column} ${header}`}
        </h3>
        <IconButton icon={X} label={t('projectImport.engineering.actions.close')} onPress={onClose} />
      </header>
      {problems.map((text) => (
        <p key={text} className="work-warning">
          {text}
        </p>
      ))}
      <p className="soft">
        {t('projectImport.excel.original')}:{' '}
        <b>{describeValue(correction?.originalValue ?? cells[column], props.row)}</b>
        {correction && (
          <>
            {' · '}
            {t('projectImport.excel.corrected')}: <b>{describeValue(correction.value, props.row)}</b>
          </>
        )}
        {suggestion && (
          <>
            {' · '}
            {t('projectImport.excel.suggestion')}: <b>{describeValue(suggestion.value, props.row)}</b>
          </>
        )}
      </p>
      <div className="fields">
        {presets && (
          <label>
            {t('projectImport.excel.presetValues')}
            <select
              value={presets.includes(value) ? value : ''}
              onChange={({ target }) => form.edit({ value: target.value })}
            >
              <option value="">—</option>
              {presets.map((preset) => (
                <option key={preset}>{preset}</option>
              ))}
            </select>
          </label>
        )}
        <TextField
          label={t('projectImport.excel.newValue')}
          maxLength={4000}
          value={value}
          onChange={({ target }) => form.edit({ value: target.value })}
        />
        {hasPanel && (
          <DecimalField
            label={t('projectImport.excel.panelNumber')}
            limits={panelNumbers}
            value={panelNumber}
            onChange={(typed) => form.edit({ panelNumber: typed })}
          />
        )}
        <TextField
          label={t('projectImport.excel.editReason')}
          placeholder={t('projectImport.excel.reasonPlaceholder')}
          maxLength={500}
          value={reason}
          onChange={({ target }) => form.edit({ reason: target.value })}
        />
      </div>
      <div className="actions">
        {suggestion && (
          <RunButton
            className={isSuggested ? 'primary' : undefined}
            disabled={!writes.canWrite}
            onClick={() => save(suggestion.value)}
          >
            {t('projectImport.excel.acceptSuggestion')}
          </RunButton>
        )}
        {hasSuggestions && (
          <GatedButton
            disabledReason={reasonHint}
            disabled={!writes.canWrite}
            onClick={() => saveRows(suggestion.value, suggestions)}
          >
            {t('projectImport.excel.acceptSuggestions', { count: suggestions.length })}
          </GatedButton>
        )}
        <RunButton type="submit" className={isSuggested ? undefined : 'primary'} disabled={!writes.canWrite}>
          {t('projectImport.excel.save')}
        </RunButton>
        {alike.length > 1 && (
          <GatedButton
            // The button for the suggestions already shows the same hint.
            disabledReason={value !== stored && !hasSuggestions && reasonHint}
            disabled={!writes.canWrite || value === stored || lacksReason}
            onClick={() =>
              saveRows(
                value,
                alike.map((other) => ({ row: other.row, value })),
              )
            }
          >
            {t('projectImport.excel.saveInRows', { count: alike.length })}
          </GatedButton>
        )}
        <RunButton
          // A new element for each meaning, so that the second tap of a double tap is ignored.
          key={discarded}
          ref={cancelButton}
          disabled={correction ? !writes.canWrite : writes.isBusy}
          onClick={cancel}
        >
          {t('projectImport.excel.cancel')}
        </RunButton>
        <button type="button" onClick={onClose}>
          {t('projectImport.excel.leaveForReview')}
        </button>
      </div>
    </form>
  );
}
