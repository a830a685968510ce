import type { ReactNode } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { ariaDisabledWhile } from './ariaDisabledWhile.ts';
import { Modal } from './Modal.tsx';
import { RunButton } from './RunButton.tsx';

interface Props {
  readonly title: string;
  readonly children?: ReactNode;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
  readonly busy?: boolean;
  /** By default "Abbrechen", which would be ambiguous if the action itself cancels something. */
  readonly cancelText?: string | undefined;
}

export function ConfirmDialog({ title, children, onConfirm, onCancel, busy = false, cancelText }: Props) {
  const { t } = useTexts();
  return (
    <Modal
      title={title}
      onClose={onCancel}
      busy={busy}
      actions={
        <>
          <button type="button" data-autofocus onClick={onCancel} {...ariaDisabledWhile(busy)}>
            {cancelText ?? t('cancel')}
          </button>
          <RunButton className="primary" isRunning={busy} onClick={onConfirm}>
            {t('confirm')}
          </RunButton>
        </>
      }
    >
      {children}
    </Modal>
  );
}
