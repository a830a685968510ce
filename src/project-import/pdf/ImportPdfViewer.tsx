import type { PdfFocusTarget } from './PdfFocusTarget.ts';

interface Props {
  readonly sessionId: string;
  readonly focusTarget?: PdfFocusTarget | undefined;
  readonly onClose?: (() => void) | undefined;
}

export function ImportPdfViewer(_: Props) {
  return null;
}
