import { onDemand } from '../../core/ui/onDemand.tsx';
import { ComingViewer } from './ComingViewer.tsx';

export const ImportPdfViewer = onDemand(
  async () => (await import('./ImportPdfViewer.tsx')).ImportPdfViewer,
  ComingViewer,
);
