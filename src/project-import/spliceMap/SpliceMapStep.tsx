import type { PreviewModel } from '../../core/contracts/importPreview.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';

interface Props {
  readonly model: PreviewModel;
  readonly onShowInPdf: ShowInPdf | undefined;
}

export function SpliceMapStep(_: Props) {
  return null;
}
