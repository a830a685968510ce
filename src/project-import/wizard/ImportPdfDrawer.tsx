import { onDemand } from '../../core/ui/onDemand.tsx';
import type { ImportWizard } from './useImportWizard.ts';

const ImportPdfViewer = onDemand(async () => (await import('../pdf/ImportPdfViewer.tsx')).ImportPdfViewer);

/** Shows where in the source PDF something stands, over the step that asked for it. */
export function ImportPdfDrawer({ wizard: { state, session, dispatch } }: { readonly wizard: ImportWizard }) {
  const { step, pdfFocus } = state.open;
  if (!session || !pdfFocus || (step !== 'preview' && step !== 'spliceMap')) return null;
  return (
    <aside className="import-drawer">
      <ImportPdfViewer
        sessionId={session.sessionId}
        focusTarget={pdfFocus}
        onClose={() => dispatch({ type: 'pdfShown', target: undefined })}
      />
    </aside>
  );
}
