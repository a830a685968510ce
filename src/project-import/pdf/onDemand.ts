import { onDemand } from '../../core/ui/onDemand.tsx';

export const ImportPdfViewer = onDemand(async () => (await import('./ImportPdfViewer.tsx')).ImportPdfViewer);
