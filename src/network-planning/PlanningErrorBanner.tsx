import { RotateCw } from 'lucide-react';
import { ApiError } from '../core/api/ApiError.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly error: unknown;
  /** Loads what the server has now and keeps what was chosen. */
  readonly refresh?: () => void;
}

/** After these the same choice can succeed once the current data is there. */
const conflictCodes: ReadonlySet<string> = new Set([
  'STALE_WRITE',
  'VERSION_CONFLICT',
  'IDEMPOTENCY_CONFLICT',
  'TUBE_ALREADY_ALLOCATED',
  'EVS_POSITION_OCCUPIED',
  'EVS_OCCUPANCY_UNKNOWN',
]);

/** Tells what went wrong while planning, and the way on where there is one. */
export function PlanningErrorBanner({ error, refresh }: Props) {
  const { t, tFirst } = useTexts();
  if (!error) return null;
  const code = error instanceof ApiError ? error.code : 'NETWORK_ERROR';
  return (
    <section role="alert" className="error-state">
      <p>{tFirst([`planningFlow.errors.${code}`]) ?? t('planningFlow.errors.DEFAULT')}</p>
      {refresh && conflictCodes.has(code) && (
        <button type="button" onClick={refresh}>
          <RotateCw size={20} aria-hidden />
          {t('planningFlow.refresh')}
        </button>
      )}
    </section>
  );
}
