import { useLayoutEffect, useRef } from 'react';
import { useIsWide } from '../../core/platform/useIsWide.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ImportPdfViewer } from './onDemand.ts';
import type { PdfFocusTarget } from './PdfFocusTarget.ts';

interface Props {
  readonly sessionId: string;
  readonly focusTarget: PdfFocusTarget;
  readonly onClose: () => void;
}

/**
 * Shows the source PDF over the current step. On a desktop the step stays usable beside it. Closing the drawer
 * returns the focus to where it was.
 */
export function PdfDrawer(props: Props) {
  const { onClose } = props;
  const { t } = useTexts();
  const drawer = useRef<HTMLDialogElement>(null);
  const isBeside = useIsWide();
  useLayoutEffect(() => {
    const element = drawer.current;
    if (isBeside) element?.show();
    else element?.showModal();
    // Focus the drawer itself: its content is replaced once the viewer has loaded.
    element?.focus();
    return () => element?.close();
  }, [isBeside]);
  return (
    <dialog
      ref={drawer}
      tabIndex={-1}
      className="import-drawer"
      aria-label={t('projectImport.pdfViewer.title')}
      onCancel={(event) => {
        event.preventDefault();
        onClose();
      }}
      // On Escape, the browser closes only modal dialogs.
      onKeyDown={({ key }) => key === 'Escape' && isBeside && onClose()}
    >
      <ImportPdfViewer {...props} />
    </dialog>
  );
}
