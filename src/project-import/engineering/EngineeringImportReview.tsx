import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { fetchEngineeringReview } from '../wizard/engineeringClient.ts';
import { useImportPart } from '../wizard/useImportPart.ts';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
}

/** The import checked as a network: its tasks, the editors that settle them, and the way back. */
export function EngineeringImportReview({ session }: Props) {
  const { t } = useTexts();
  const { data: review, error, reload } = useImportPart(session, fetchEngineeringReview);
  if (error !== undefined) return <ErrorState error={error} onRetry={reload} />;
  if (!review) return null;
  return (
    <section className="panel">
      <h2>{t('projectImport.engineering.title')}</h2>
    </section>
  );
}
