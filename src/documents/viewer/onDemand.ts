import { onDemand } from '../../core/ui/onDemand.tsx';
import { PdfViewerFallback } from './PdfViewerFallback.tsx';

export const PdfViewer = onDemand(async () => (await import('./PdfViewer.tsx')).PdfViewer, PdfViewerFallback);
