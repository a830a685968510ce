import type { ReactNode } from 'react';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { Modal, type ModalProps } from '../../core/ui/Modal.tsx';
import { SavingForm } from '../../core/ui/SavingForm.tsx';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ValidationAlert } from '../writing/ValidationAlert.tsx';
import { CreatedNote } from './CreatedNote.tsx';
import { type FormState, isStaleWrite } from './useVersionedForm.ts';
import '../editing.css';

interface Props {
  readonly form: FormState;
  readonly children: ReactNode;
  /** If present, the form is shown as a dialog. */
  readonly dialog?: Pick<ModalProps, 'title' | 'onClose' | 'closeLabel' | 'closeTestId' | 'testId'>;
  /** Whether the conditions that `form` doesn't check are met, such as a confirmation. */
  readonly canSave?: boolean;
  /** Why `canSave` is false, unless that is obvious. */
  readonly disabledReason?: string | undefined;
  /** Whether another button on the page is the main one. */
  readonly isSecondary?: boolean;
  /** Replaces the label "save". `savedText` replaces the note "saved". */
  readonly saveLabel?: string | undefined;
  readonly savedText?: string;
  readonly saveTestId?: string;
  readonly savedTestId?: string;
  readonly onCancel?: (() => void) | undefined;
  /** Whether the input is kept when the form is cancelled or closed: then `onCancel` and `onClose` decide about it. */
  readonly keepsInputOnCancel?: boolean;
  /** Buttons that send the form in another way, beside the main one. */
  readonly otherActions?: ReactNode;
  /** Replaces the usual error message. */
  readonly showError?: (error: unknown) => ReactNode;
}

/**
 * Shows a form in a page or a dialog. Its fields are inert while it saves, and it reports unsaved input to the
 * guard. `useVersionedForm` explains how to write a form.
 */
export function VersionedForm(props: Props) {
  const { form, children, dialog, keepsInputOnCancel } = props;
  const { key, isEdited, typed, isSaving } = form;
  useDirtyFlag(key, isEdited, typed);

  if (dialog) {
    /** Discards the input however the dialog is closed, since it would look like stored values the next time. */
    const close = () => {
      if (!keepsInputOnCancel) form.discard?.();
      dialog.onClose();
    };
    return (
      <Modal
        {...dialog}
        onClose={close}
        busy={isSaving}
        onSubmit={form.submit}
        actions={
          <>
            <div className="save-outcome">
              <Outcome {...props} />
            </div>
            <Buttons {...props} onCancel={props.onCancel ?? dialog.onClose} />
          </>
        }
      >
        <fieldset className="fields" inert={isSaving}>
          {children}
        </fieldset>
      </Modal>
    );
  }
  return (
    <SavingForm isSaving={isSaving} onSubmit={form.submit} fields={children}>
      <Outcome {...props} />
      <div className="actions">
        <Buttons {...props} />
      </div>
    </SavingForm>
  );
}

/** Shows what is wrong with the input, or else the result of the last save. */
function Outcome({ form, savedText, savedTestId, showError }: Props) {
  const { t } = useTexts();
  const { problem, error, isSaved, isEdited, created } = form;
  return (
    <>
      <ValidationAlert invalid={problem !== undefined} texts={problem}>
        {error && showError ? showError(error) : <ErrorAlert error={error} />}
      </ValidationAlert>
      <CreatedNote created={created} />
      {isSaved && !isEdited && !created && (
        <p role="status" className="done-note" data-testid={savedTestId}>
          {savedText ?? t('saved')}
        </p>
      )}
    </>
  );
}

function Buttons(props: Props) {
  const { form, dialog, canSave = true, disabledReason, isSecondary = false } = props;
  const { saveLabel, saveTestId, onCancel, keepsInputOnCancel, otherActions } = props;
  const { t } = useTexts();
  const { isSaving, canSend, problem, error } = form;
  const isStale = problem === undefined && isStaleWrite(error);
  function saveText() {
    if (isSaving) return t('saving');
    return form.created ? t('lateSuccess.createAnother') : (saveLabel ?? t('save'));
  }
  const save = (
    <GatedButton
      type="submit"
      className={isStale || isSecondary ? undefined : 'primary'}
      isRunning={isSaving}
      disabledReason={!canSave && disabledReason}
      disabled={!canSend || !canSave}
      data-testid={saveTestId}
    >
      {saveText()}
    </GatedButton>
  );
  const reload = isStale && (
    <button type="button" className="primary" onClick={form.reload}>
      {t('editing.reload')}
    </button>
  );
  const cancel = onCancel && (
    <button
      type="button"
      onClick={() => {
        if (!keepsInputOnCancel) form.discard?.();
        onCancel();
      }}
      {...ariaDisabledWhile(isSaving)}
    >
      {t('cancel')}
    </button>
  );
  // In a dialog, the main button comes last, where the thumb is.
  return dialog ? (
    <>
      {cancel}
      {otherActions}
      {save}
      {reload}
    </>
  ) : (
    <>
      {reload}
      {save}
      {otherActions}
      {cancel}
    </>
  );
}
