import { onDemand } from '../../core/ui/onDemand.tsx';
import { ComingViewer } from './ComingViewer.tsx';

export const PdfViewer = onDemand(async () => (await import('./PdfViewer.tsx')).PdfViewer, ComingViewer);
