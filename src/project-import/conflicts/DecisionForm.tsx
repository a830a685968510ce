import { type ReactNode, useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import type { ConflictSet, DecisionKind, UniversalConflict } from '../../core/contracts/importWorkbook.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingForm } from '../../core/ui/SavingForm.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { isReason } from '../../editing/reason/isReason.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useEdits } from '../shared/useEdits.ts';
import { useRowEdits } from '../shared/useRowEdits.ts';
import {
  beginFields,
  beginSlotRows,
  type DecisionDraft,
  describeDecision,
  slotsByKey,
  takesOtherCablesSlot,
} from './describeDecision.ts';
import { SlotFields } from './SlotFields.tsx';
import { ValueFields } from './ValueFields.tsx';

interface Props {
  readonly conflict: UniversalConflict;
  readonly actionKind: DecisionKind;
  readonly set: ConflictSet;
  readonly canSend: boolean;
  /** Whether the conflict has been resolved since the form was opened, so that nothing is left to decide. */
  readonly isSettled: boolean;
  /** Why the last decision couldn't be sent or was refused. */
  readonly error: unknown;
  /**
   * Resolves once the request has an outcome. `endInput` discards the input that was sent, unless the user has
   * typed since, and returns whether the form is empty now.
   */
  readonly onDecide: (decision: DecisionDraft, endInput: () => boolean) => Promise<void>;
  readonly onClose: () => void;
  readonly onOpenSourceRow: (sheet: string, row?: number, column?: string) => void;
}

/** The form for one decision about a conflict. Fields that the user hasn't changed follow the current import. */
export function DecisionForm(props: Props) {
  const { conflict, actionKind, set, canSend, isSettled, error, onDecide, onClose, onOpenSourceRow } = props;
  const { t } = useTexts();
  const key = `decision:${conflict.conflictId}:${actionKind}`;
  const { fields, edit, forgetSent } = useEdits(key, beginFields(conflict));
  const slotRows = useRowEdits(`${key}:slots`, beginSlotRows(conflict, set), ({ tube }) => tube);
  const [missing, setMissing] = useState<TextKey>();
  const [isSending, setIsSending] = useState(false);
  const start = useFocusOnMount<HTMLHeadingElement>();

  const isAssigned = actionKind === 'ASSIGN_POP_SPLICE';
  const slots = slotsByKey(set);
  const needsConfirmation = isAssigned && takesOtherCablesSlot(slotRows.rows, slots);
  const isOpen =
    canSend &&
    isReason(fields.reason) &&
    !(isAssigned && slots.size === 0) &&
    !(needsConfirmation && !fields.isOtherCableConfirmed);

  async function submit() {
    if (!isOpen) return;
    const decision = describeDecision(actionKind, conflict, set, fields, slotRows.rows);
    if (typeof decision === 'string') return setMissing(decision);
    setMissing(undefined);
    setIsSending(true);
    await onDecide(decision, () => [forgetSent(), slotRows.forgetSent()].every(Boolean));
    setIsSending(false);
  }

  const own: Partial<Record<DecisionKind, ReactNode>> = {
    ASSIGN_POP_SPLICE: (
      <SlotFields
        conflict={conflict}
        set={set}
        slots={slots}
        needsConfirmation={needsConfirmation}
        rows={slotRows.rows}
        onEdit={slotRows.edit}
        isConfirmed={fields.isOtherCableConfirmed}
        onConfirm={(isOtherCableConfirmed) => edit({ isOtherCableConfirmed })}
      />
    ),
    EDIT_VALUES: (
      <ValueFields conflict={conflict} fields={fields} edit={edit} onOpenSourceRow={onOpenSourceRow} />
    ),
  };
  return (
    <SavingForm
      className="stack import-decision"
      isSaving={isSending}
      onSubmit={() => void submit()}
      fields={
        <div className="stack">
          <h5 ref={start} tabIndex={-1}>
            {t(`projectImport.conflicts.actionTitles.${actionKind}`)}
          </h5>
          <p className="soft">{t(`projectImport.conflicts.actionHints.${actionKind}`)}</p>
          {own[actionKind]}
          <TextField
            label={t('projectImport.conflicts.reasonLabel')}
            hint={isReason(fields.reason) ? undefined : t('projectImport.conflicts.reasonMinError')}
            placeholder={t('projectImport.excel.reasonPlaceholder')}
            maxLength={500}
            autoComplete="off"
            value={fields.reason}
            onChange={({ target }) => edit({ reason: target.value })}
          />
        </div>
      }
    >
      {isSettled && (
        <p role="status" className="work-warning">
          {t('projectImport.conflicts.settledMeanwhile')}
        </p>
      )}
      {missing ? <p role="alert">{t(missing)}</p> : <Refusal error={error} />}
      <div className="actions">
        <RunButton type="submit" className="primary" isRunning={isSending} disabled={!isOpen}>
          {t('projectImport.conflicts.applyDecision')}
        </RunButton>
        <button type="button" onClick={onClose} {...ariaDisabledWhile(isSending)}>
          {t('projectImport.excel.cancel')}
        </button>
      </div>
    </SavingForm>
  );
}

/**
 * For a physically impossible decision, the service's own message is added: it names the tubes and cables
 * concerned.
 */
function Refusal({ error }: { readonly error: unknown }) {
  const errorText = useErrorText('projectImport.errors');
  if (!error) return null;
  const isImpossible = error instanceof ApiError && error.code === 'PHYSICAL_VALIDATION_REJECTED';
  return (
    <p role="alert">
      {errorText(error)} {isImpossible && error.serverMessage}
    </p>
  );
}
