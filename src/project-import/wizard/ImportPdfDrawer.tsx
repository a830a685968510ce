import { PdfDrawer } from '../pdf/PdfDrawer.tsx';
import type { ImportWizard } from './useImportWizard.ts';

/** Shows a place in the source PDF, over the step in which the user asked for it. */
export function ImportPdfDrawer({ wizard: { state, session, dispatch } }: { readonly wizard: ImportWizard }) {
  const { step, pdfFocus } = state.open;
  if (!session || !pdfFocus || (step !== 'preview' && step !== 'spliceMap')) return null;
  return (
    <PdfDrawer
      sessionId={session.sessionId}
      focusTarget={pdfFocus}
      onClose={() => dispatch({ type: 'pdfShown', target: undefined })}
    />
  );
}
