import type { EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { CorrectorContext, useCorrector } from '../wizard/CorrectorContext.ts';
import { fetchEngineeringReview } from '../wizard/engineeringClient.ts';
import { useImportPart } from '../wizard/useImportPart.ts';
import { ReviewWorkspace } from './ReviewWorkspace.tsx';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
  /** Opens the rows of a sheet that a task is about. */
  readonly onOpenRows: (task: EngineeringGroup, sheet: string) => void;
}

/** Shows the import checked as a network: its tasks, the editors to resolve them, and the undo button. */
export function EngineeringImportReview({ session, online, onUpdated, onOpenRows }: Props) {
  const corrector = useCorrector();
  const {
    data: review,
    isCurrent,
    error,
    reload,
    take,
  } = useImportPart(session, 'engineering-review', fetchEngineeringReview);
  if (session.sourceMetadata.excelSourceAvailable !== true) return null;
  return (
    <>
      {error && (
        <ErrorState error={error} ownTexts="projectImport.errors" onRetry={online ? reload : undefined} />
      )}
      {review && (
        // Corrections are disabled until the review has been fetched for the import's latest state.
        <CorrectorContext value={{ ...corrector, canCorrect: corrector.canCorrect && isCurrent }}>
          <ReviewWorkspace
            key={session.sessionId}
            session={session}
            review={review}
            online={online}
            onOpenRows={onOpenRows}
            onReviewed={(nextSession, nextReview) => {
              take(nextReview, nextSession);
              onUpdated(nextSession);
            }}
          />
        </CorrectorContext>
      )}
      {!review && !error && online && <LoadingState />}
    </>
  );
}
