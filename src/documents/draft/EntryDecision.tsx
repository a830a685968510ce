import type { EntryComparison, ImportEntry } from '../../core/contracts/importEntries.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { isStaleWrite } from '../../editing/forms/useVersionedForm.ts';
import { isReason } from '../../editing/reason/isReason.ts';
import { ReasonField } from '../../editing/reason/ReasonField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { EntryReview } from './useEntryReview.ts';

interface Props {
  readonly entry: ImportEntry;
  readonly review: EntryReview;
  /** Undefined until the entry has been compared in its current state. */
  readonly comparison: EntryComparison['comparison'] | undefined;
  /** Whether the entry's form contains unsaved input. */
  readonly isEdited: boolean;
  readonly isBusy: boolean;
}

/**
 * Confirms or rejects an entry. Both need a reason, and a confirmation also needs a comparison with the project.
 */
export function EntryDecision({ entry, review, comparison, isEdited, isBusy }: Props) {
  const { t } = useTexts();
  const { reason, setReason, decide, error, forgetFailure } = review;
  const isOutdated = isStaleWrite(error);
  const canDecide = !isEdited && !isOutdated && isReason(reason);

  /** Returns what the user has to do before the entry can be confirmed, or undefined. */
  function missingStep() {
    if (isEdited) return t('documents.saveFirst');
    return comparison ? undefined : t('documents.compareFirst');
  }

  return (
    <>
      <ReasonField
        isAsking
        label={t('editing.reason')}
        value={reason}
        onChange={({ target }) => setReason(target.value)}
      />
      <ErrorAlert error={error} />
      <div className="actions">
        {isOutdated && (
          <button type="button" className="primary" onClick={forgetFailure}>
            {t('editing.reload')}
          </button>
        )}
        <GatedButton
          className={comparison && !isOutdated ? 'primary' : undefined}
          isRunning={isBusy}
          disabledReason={missingStep()}
          disabled={!canDecide}
          onClick={() =>
            comparison && decide(entry, { status: 'CONFIRMED', comparisonToken: comparison.token })
          }
        >
          {t('documents.confirmEntry')}
        </GatedButton>
        <RunButton
          isRunning={isBusy}
          disabled={!canDecide}
          onClick={() => decide(entry, { status: 'REJECTED' })}
        >
          {t('documents.rejectEntry')}
        </RunButton>
      </div>
    </>
  );
}
