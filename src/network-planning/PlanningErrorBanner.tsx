import { RotateCw } from 'lucide-react';
import { ApiError } from '../core/api/ApiError.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly error: unknown;
  /** Fetches the current data and keeps the user's choices. */
  readonly refresh?: () => void;
}

/** After these errors, the same choices may succeed once the current data has been fetched. */
const conflictCodes: ReadonlySet<string> = new Set([
  'STALE_WRITE',
  'VERSION_CONFLICT',
  'IDEMPOTENCY_CONFLICT',
  'TUBE_ALREADY_ALLOCATED',
  'EVS_POSITION_OCCUPIED',
  'EVS_OCCUPANCY_UNKNOWN',
]);

/** Explains an error of network planning. Offers to fetch the current data if that may help. */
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
