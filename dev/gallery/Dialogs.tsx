/*
 * Opens three dialogs from three buttons: a confirmation, a form and a long list. One state value
 * names the open dialog, and each way out of a dialog clears it again. Nothing is saved or
 * deleted.
 */
import { useState } from 'react';
import { ConfirmDialog } from '../../src/core/ui/ConfirmDialog.tsx';
import { Modal } from '../../src/core/ui/Modal.tsx';
import { useTexts } from '../../src/translations/useTexts.ts';

export function Dialogs() {
  const { t } = useTexts();
  // Starts undefined, with no dialog open. A single value instead of three flags means that two
  // dialogs can't be open at once.
  const [open, setOpen] = useState<'confirm' | 'form' | 'long'>();
  // Serves confirming, cancelling, submitting and closing alike. The dialog is then removed from
  // the tree, so typed values are lost and the form opens again with 20 and 120,5.
  const close = () => setOpen(undefined);
  // The data-testid values give tests a hold that doesn't change with the language. The history
  // dialog gets 30 rows, "Lindenallee 1" to "Lindenallee 30", to have long content, and each text
  // is also its key, so the texts have to differ.
  return (
    <div className="actions">
      <button type="button" onClick={() => setOpen('confirm')} data-testid="open-confirm">
        {t('deleteComment')}
      </button>
      <button type="button" onClick={() => setOpen('form')} data-testid="open-form">
        {t('editLength')}
      </button>
      <button type="button" onClick={() => setOpen('long')} data-testid="open-long">
        {t('history')}
      </button>

      {open === 'confirm' && (
        <ConfirmDialog title={t('deleteComment')} onConfirm={close} onCancel={close}>
          <p>{t('deleteCommentConfirm')}</p>
        </ConfirmDialog>
      )}
      {open === 'form' && (
        <Modal
          title={t('editLength')}
          onClose={close}
          onSubmit={close}
          closeLabel={t('materials.muffeCableLength.close')}
          actions={
            <>
              <button type="button" onClick={close}>
                {t('cancel')}
              </button>
              <button type="submit" className="primary">
                {t('save')}
              </button>
            </>
          }
        >
          <label>
            {t('offlineField.markerStart')}
            <input inputMode="decimal" defaultValue="20" />
          </label>
          <label>
            {t('offlineField.markerEnd')}
            <input inputMode="decimal" defaultValue="120,5" />
          </label>
          <label>
            <input type="checkbox" /> {t('cableLabelInstalled')}
          </label>
        </Modal>
      )}
      {open === 'long' && (
        <Modal
          title={t('history')}
          onClose={close}
          closeLabel={t('photos.close')}
          actions={
            <button type="button" className="primary" onClick={close}>
              {t('confirm')}
            </button>
          }
        >
          <ul className="rows">
            {Array.from({ length: 30 }, (_, index) => `Lindenallee ${index + 1}`).map((address) => (
              <li key={address}>{address}</li>
            ))}
          </ul>
        </Modal>
      )}
    </div>
  );
}
