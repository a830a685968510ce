import type { ReactNode } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { Modal } from './Modal.tsx';

interface Props {
  readonly title: string;
  readonly children?: ReactNode;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
  readonly busy?: boolean;
}

export function ConfirmDialog({ title, children, onConfirm, onCancel, busy = false }: Props) {
  const { t } = useTexts();
  return (
    <Modal
      title={title}
      onClose={onCancel}
      busy={busy}
      actions={
        <>
          <button type="button" data-autofocus disabled={busy} onClick={onCancel}>
            {t('cancel')}
          </button>
          <button type="button" className="primary" disabled={busy} onClick={onConfirm}>
            {t('confirm')}
          </button>
        </>
      }
    >
      {children}
    </Modal>
  );
}
