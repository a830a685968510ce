import { onDemand } from '../../core/ui/onDemand.tsx';

export const PdfViewer = onDemand(async () => (await import('./PdfViewer.tsx')).PdfViewer);
