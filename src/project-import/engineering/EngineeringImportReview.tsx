import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { fetchEngineeringReview } from '../wizard/engineeringClient.ts';
import { useImportPart } from '../wizard/useImportPart.ts';
import { ReviewWorkspace } from './ReviewWorkspace.tsx';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
}

/** The import checked as a network: its tasks, the editors that settle them, and the way back. */
export function EngineeringImportReview({ session, online, onUpdated }: Props) {
  const { data: review, error, reload, take } = useImportPart(session, fetchEngineeringReview);
  if (session.sourceMetadata.excelSourceAvailable !== true) return null;
  return (
    <>
      {error !== undefined && (
        <ErrorState error={error} ownTexts="projectImport.errors" onRetry={online ? reload : undefined} />
      )}
      {review && (
        <ReviewWorkspace
          key={session.sessionId}
          {...{ session, review, online }}
          onReviewed={(nextSession, nextReview) => {
            take(nextReview, nextSession.version);
            onUpdated(nextSession);
          }}
        />
      )}
      {!review && error === undefined && online && <LoadingState />}
    </>
  );
}
