import type { ConnectionReview, PartialPdfAnalysis, PopReview } from '../../core/contracts/projectImports.ts';
import type { ImportFormat } from './checkImportFile.ts';

interface Props {
  readonly format: ImportFormat;
  readonly onFormatChange: (format: ImportFormat) => void;
  readonly selectedFile: File | undefined;
  readonly onSelectFile: (file: File | undefined) => void;
  readonly onUpload: () => void;
  readonly uploading: boolean;
  readonly online: boolean;
  readonly errorMessage: string | undefined;
  readonly partialAnalysis: PartialPdfAnalysis | undefined;
  readonly partialReviewBusy: boolean;
  /** Both end once the answer is there; false when it is a refusal. */
  readonly onPartialReview: (review: ConnectionReview) => Promise<boolean>;
  readonly onPopReview: (review: PopReview) => Promise<boolean>;
  readonly onResumeDraft: (sessionId: string) => void;
  readonly onOpenProject: (projectId: string) => void;
  /** Closes the import with this id if it is the open one: it was cancelled or deleted. */
  readonly onDraftEnded: (sessionId: string) => void;
}

export function UploadStep(_: Props) {
  return null;
}
