import type { ImportSession, PopReview } from '../../core/contracts/projectImports.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly popReviewBusy: boolean;
  /** Ends once the answer is there; false when it is a refusal. */
  readonly onPopReview: (review: PopReview) => Promise<boolean>;
  readonly onShowInPdf: ShowInPdf | undefined;
}

export function PreviewStep(_: Props) {
  return null;
}
