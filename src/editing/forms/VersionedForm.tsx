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
  /** Shows the form as a dialog. */
  readonly dialog?: Pick<ModalProps, 'title' | 'onClose' | 'closeLabel' | 'closeTestId' | 'testId'>;
  /** Whether there is something worth sending. */
  readonly canSave?: boolean;
  /** Why there isn't yet, where that isn't plain to see. */
  readonly disabledReason?: string | undefined;
  /** Where another button of the page is the one that solves the situation. */
  readonly isSecondary?: boolean;
  /** In place of "save" and "saved". */
  readonly saveLabel?: string | undefined;
  readonly savedText?: string;
  readonly saveTestId?: string;
  readonly savedTestId?: string;
  readonly onCancel?: (() => void) | undefined;
  /** Other ways to send it, beside the main one. */
  readonly otherActions?: ReactNode;
  /** In place of the usual line for a failure. */
  readonly showError?: (error: unknown) => ReactNode;
}

/**
 * The one form, in a page or a dialog: its fields are out of reach while it saves; it is honest about how that went, and known
 * to the guard of unsaved changes. `useVersionedForm` tells how to write one.
 */
export function VersionedForm(props: Props) {
  const { form, children, dialog } = props;
  const { key, isEdited, isSaving } = form;
  useDirtyFlag(key, isEdited);

  if (dialog) {
    /** However it is closed, what was typed mustn't stand there the next time as if it were stored. */
    const close = () => {
      form.discard?.();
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

/** What is wrong with the input, or how the save went. */
function Outcome({ form, savedText, savedTestId, showError }: Props) {
  const { t } = useTexts();
  const { problem, error, isSaved, isEdited, created } = form;
  return (
    <>
      <ValidationAlert invalid={problem !== undefined} text={problem}>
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
  const { saveLabel, saveTestId, onCancel, otherActions } = props;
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
        form.discard?.();
        onCancel();
      }}
      {...ariaDisabledWhile(isSaving)}
    >
      {t('cancel')}
    </button>
  );
  // In a dialog the main one is the last, where the thumb is.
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
