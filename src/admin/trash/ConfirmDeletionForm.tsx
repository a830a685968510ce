/*
 * Asks the user to type a name before something is deleted. The form only holds the typed text;
 * the parent runs the deletion and passes its progress and error back in. The button stays
 * disabled until `isNameTyped` accepts the text.
 */
import { useState } from 'react';
import { isNameTyped } from '../../core/contracts/projectTrash.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingForm } from '../../core/ui/SavingForm.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  /** The name that the user has to type exactly. */
  readonly name: string;
  readonly isRunning: boolean;
  readonly error: unknown;
  /**
   * Called only while the typed name matches.
   */
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}

/**
 * The match is checked again on submit, so confirming doesn't rely on the button's disabled state
 * alone.
 */
export function ConfirmDeletionForm({ name, isRunning, error, onConfirm, onCancel }: Props) {
  const { t } = useTexts();
  // Starts empty and is kept after a failed attempt, so the user can retry without typing the name
  // again while the form stays mounted.
  const [typed, setTyped] = useState('');
  const canConfirm = isNameTyped(typed, name);
  return (
    <SavingForm
      className="stack trash-confirmation"
      isSaving={isRunning}
      onSubmit={() => canConfirm && onConfirm()}
      fields={
        <TextField
          autoFocus
          // The name is on a separate line, since a line break within it would hide one of its spaces.
          label={t('trash.typeName', { name: `\n${name}` })}
          value={typed}
          onChange={(event) => setTyped(event.target.value)}
          maxLength={200}
          autoComplete="off"
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
        />
      }
    >
      {error ? <ErrorState error={error} /> : null}
      <div className="actions">
        <button type="button" onClick={onCancel} {...ariaDisabledWhile(isRunning)}>
          {t('cancel')}
        </button>
        <RunButton type="submit" className="primary danger" isRunning={isRunning} disabled={!canConfirm}>
          {t('trash.confirmDelete')}
        </RunButton>
      </div>
    </SavingForm>
  );
}
