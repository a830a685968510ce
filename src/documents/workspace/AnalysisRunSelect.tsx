import type { AnalysisJob } from '../../core/contracts/recognition.ts';
import { Pagination } from '../../core/ui/Pagination.tsx';
import type { AnalysisRunChoice } from './useAnalysisRun.ts';

interface Props {
  readonly label: string;
  readonly choice: AnalysisRunChoice;
  readonly describe: (run: AnalysisJob) => string;
  /** Whether the choice is locked, because a form about the shown analysis is open. */
  readonly isDisabled?: boolean;
  /** Called when another analysis is shown, to reset everything that depended on the previous one. */
  readonly onChange?: () => void;
}

/** Chooses which analysis of a document a screen shows. */
export function AnalysisRunSelect({ label, choice, describe, isDisabled = false, onChange }: Props) {
  const { runs, runId = '', query, page } = choice;
  return (
    <div className="run-select">
      <label>
        {label}
        <select
          value={runId}
          disabled={isDisabled}
          onChange={({ target }) => {
            choice.choose(target.value);
            onChange?.();
          }}
        >
          {!runs.some(({ id }) => id === runId) && <option value={runId}>{runId && '…'}</option>}
          {runs.map((run) => (
            <option key={run.id} value={run.id}>
              {describe(run)}
            </option>
          ))}
        </select>
      </label>
      {!isDisabled && (
        <Pagination
          page={page}
          total={query.data?.total ?? 0}
          onPage={(next) => {
            choice.turnTo(next);
            onChange?.();
          }}
          isEmpty={query.data?.items.length === 0 && !query.isPlaceholderData}
        />
      )}
    </div>
  );
}
