import { onDemand } from '../../core/ui/onDemand.tsx';
import { ImportPdfViewerFallback } from './ImportPdfViewerFallback.tsx';

export const ImportPdfViewer = onDemand(
  async () => (await import('./ImportPdfViewer.tsx')).ImportPdfViewer,
  ImportPdfViewerFallback,
);
