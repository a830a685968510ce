import { useContext, useRef, useState } from 'react';
import type { ImportSession, ReviewAction } from '../../core/contracts/projectImports.ts';
import { useMediaQuery } from '../../core/platform/useMediaQuery.ts';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { ImportPdfViewer } from '../pdf/onDemand.ts';
import { PdfDrawer } from '../pdf/PdfDrawer.tsx';
import type { PdfFocusTarget, ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import type { SendReview } from '../shared/SendReview.ts';
import { useImportPlace } from '../shared/useImportInput.ts';
import { isClosed } from '../wizard/importSteps.ts';
import { DerivedGroups } from './DerivedGroups.tsx';
import { Findings } from './Findings.tsx';
import { ReviewOverview } from './ReviewOverview.tsx';
import './review.css';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly mutating: boolean;
  readonly errorMessage: string | undefined;
  readonly onReviewAction: SendReview<ReviewAction>;
  readonly onOpenFullProject: () => void;
  readonly onAcceptResult: () => void;
}

/** State and actions that the parts of the review share. */
export interface ReviewTools {
  /** Whether an action can be sent: not without a network, nor while another one is in flight. */
  readonly canSend: boolean;
  readonly isSending: boolean;
  readonly send: SendReview<ReviewAction>;
  readonly onOpenFullProject: () => void;
  readonly onShowInPdf: ShowInPdf | undefined;
}

/** Reviews what the service has read from a PDF, beside the PDF itself. */
export function SmartReviewStep(props: Props) {
  const { session, online, mutating, errorMessage, onOpenFullProject, onAcceptResult } = props;
  const { sessionId, reviewSummary: summary, previewModel, sourceFilename } = session;
  const { askBefore } = useContext(LeaveGuardContext);
  const projectName = previewModel?.project.name || sourceFilename;
  const [focusTarget, setFocusTarget] = useState<PdfFocusTarget>({ page: 1, label: projectName });
  const [isPdfOpen, setIsPdfOpen] = useState(false);
  const [correctedId, setCorrectedId] = useImportPlace<string | undefined>('correction', () => undefined);
  const hasRoom = useMediaQuery('(min-width: 820px)');
  const step = useRef<HTMLDivElement>(null);
  const work = useRef<HTMLDivElement>(null);
  useReturningFocus(step, mutating);
  if (!summary) return null;

  const tools: ReviewTools = {
    canSend: online && !mutating,
    isSending: mutating,
    send: props.onReviewAction,
    onOpenFullProject,
    onShowInPdf: summary.hasSourcePdf
      ? (target) => {
          setFocusTarget(target);
          setIsPdfOpen(true);
        }
      : undefined,
  };
  const closePdf = () => setIsPdfOpen(false);
  return (
    <div ref={step} className="import-review">
      {errorMessage && (
        <p role="alert" className="write-error">
          {errorMessage}
        </p>
      )}
      <ReviewOverview
        summary={summary}
        isClosed={isClosed(session)}
        projectName={projectName}
        tools={tools}
        hasRoom={hasRoom}
        onAcceptResult={onAcceptResult}
        counts={session.summary.counts}
        onFixIssues={() => work.current?.scrollIntoView({ behavior: 'smooth' })}
      />
      <div className="import-review-columns">
        <div ref={work} className="import-review-work">
          <Findings
            summary={summary}
            tools={tools}
            correctedId={correctedId}
            onCorrect={(id, isCorrected) => {
              // Opening another correction discards the input in the current one.
              if (isCorrected) askBefore(() => setCorrectedId(id));
              else setCorrectedId(undefined);
            }}
          />
          {summary.derivedGroups.length > 0 && <DerivedGroups summary={summary} tools={tools} />}
        </div>
        {summary.hasSourcePdf && hasRoom && (
          <aside className="import-review-pdf">
            <ImportPdfViewer
              sessionId={sessionId}
              focusTarget={focusTarget}
              onClose={isPdfOpen ? closePdf : undefined}
            />
          </aside>
        )}
      </div>
      {summary.hasSourcePdf && !hasRoom && isPdfOpen && (
        <PdfDrawer sessionId={sessionId} focusTarget={focusTarget} onClose={closePdf} />
      )}
    </div>
  );
}
