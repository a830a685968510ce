/*
 * Asks for confirmation before a project is restored. The dialog keeps no state of its own: its
 * parent runs the request and passes in the progress and the error. A refusal therefore appears
 * inside the open dialog, and the same button serves for the next attempt.
 */
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { Modal } from '../../core/ui/Modal.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly name: string;
  readonly isRunning: boolean;
  /**
   * A truthy value is shown below the hint, while null and undefined show nothing.
   */
  readonly error: unknown;
  readonly onRestore: () => void;
  readonly onClose: () => void;
}

export function RestoreDialog({ name, isRunning, error, onRestore, onClose }: Props) {
  const { t } = useTexts();
  return (
    <Modal
      title={
        <>
          <span className="read-out">{t('trash.restore')} </span>
          {name}
        </>
      }
      onClose={onClose}
      busy={isRunning}
      actions={
        <>
          <RunButton disabled={isRunning} onClick={onClose}>
            {t('cancel')}
          </RunButton>
          <RunButton className="primary" data-autofocus disabled={isRunning} onClick={onRestore}>
            {t('trash.restore')}
          </RunButton>
        </>
      }
    >
      <p>{t('trash.restoreHint')}</p>
      {error ? <ErrorState error={error} /> : null}
    </Modal>
  );
}
