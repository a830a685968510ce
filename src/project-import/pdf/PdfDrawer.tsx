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
 * The source PDF over the step that asked for it. On a desktop the step stays in reach beside it. The focus returns to
 * where it was.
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
    // What is in it changes when the viewer has come, and the focus would go with it.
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
      // The browser closes only a drawer that covers everything.
      onKeyDown={({ key }) => key === 'Escape' && isBeside && onClose()}
    >
      <ImportPdfViewer {...props} />
    </dialog>
  );
}
