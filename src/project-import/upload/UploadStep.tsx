import type { ConnectionReview, PartialPdfAnalysis, PopReview } from '../../core/contracts/projectImports.ts';
import type { SendReview } from '../shared/SendReview.ts';
import type { ImportFormat } from './checkImportFile.ts';
import { DraftsPanel } from './DraftsPanel.tsx';
import { FileChoice } from './FileChoice.tsx';
import { PartialAnalysis } from './PartialAnalysis.tsx';
import './upload.css';

export interface UploadStepProps {
  readonly format: ImportFormat;
  /** Also discards the selected file. */
  readonly onFormatChange: (format: ImportFormat) => void;
  readonly selectedFile: File | undefined;
  readonly onSelectFile: (file: File | undefined) => void;
  readonly onUpload: () => void;
  readonly onCancelUpload: () => void;
  readonly uploading: boolean;
  readonly online: boolean;
  readonly errorMessage: string | undefined;
  readonly partialAnalysis: PartialPdfAnalysis | undefined;
  readonly partialReviewBusy: boolean;
  readonly onPartialReview: SendReview<ConnectionReview>;
  readonly onPopReview: SendReview<PopReview>;
  readonly onResumeDraft: (sessionId: string) => void;
  readonly onOpenProject: (projectId: string) => void;
  /** Called once an import has been cancelled or deleted. Closes it if it is the open one. */
  readonly onDraftEnded: (sessionId: string) => void;
}

/** Uploads a file, or continues an earlier import. A partial analysis is shown first. */
export function UploadStep(props: UploadStepProps) {
  const { online, partialAnalysis, errorMessage } = props;
  return (
    <div className={partialAnalysis ? 'import-upload beside-analysis' : 'import-upload'}>
      {partialAnalysis && (
        <PartialAnalysis
          key={partialAnalysis.sessionId}
          analysis={partialAnalysis}
          errorMessage={errorMessage}
          isDisabled={!online || props.partialReviewBusy}
          onPartialReview={props.onPartialReview}
          onPopReview={props.onPopReview}
        />
      )}
      <FileChoice {...props} errorMessage={partialAnalysis ? undefined : errorMessage} />
      <DraftsPanel
        online={online}
        onResumeDraft={props.onResumeDraft}
        onOpenProject={props.onOpenProject}
        onDraftEnded={props.onDraftEnded}
      />
    </div>
  );
}
