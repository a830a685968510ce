import { buildApiUrl } from '../../core/api/serverClient.ts';
import type {
  ConnectionReview,
  PartialCable,
  PdfCandidate,
  PresumedConnection,
} from '../../core/contracts/projectImports.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { SendReview } from '../shared/SendReview.ts';
import { useEdits } from '../shared/useEdits.ts';
import { sourcePdfPath } from '../wizard/importClient.ts';
import { reviewTone } from './reviewTone.ts';

interface Props {
  readonly connection: PresumedConnection;
  readonly sessionId: string;
  readonly candidates: readonly PdfCandidate[];
  readonly cables: readonly PartialCable[];
  readonly isDisabled: boolean;
  /** Whether this is the next item that the user has to decide. Its main button is then highlighted. */
  readonly isNext: boolean;
  readonly onReview: SendReview<ConnectionReview>;
}

/** Shows a line of the plan that may connect two objects. The user confirms, rejects or corrects the connection. */
export function ConnectionCard(props: Props) {
  const { connection, sessionId, candidates, cables, isDisabled, isNext, onReview } = props;
  const { t } = useTexts();
  const { id: connectionId, sourceId, targetId, cableId, page, segmentIds, reviewStatus } = connection;
  const { fields, edit, forgetSent } = useEdits(`connection:${connectionId}`, {
    targetId,
    cableId: cableId ?? '',
  });
  const isCorrected = fields.targetId !== targetId || fields.cableId !== (cableId ?? '');
  const nameOf = (candidateId: string) => candidates.find(({ id }) => id === candidateId)?.label ?? '?';
  const targets = candidates.filter(
    (candidate) =>
      candidate.page === page &&
      candidate.kind !== 'CABLE' &&
      candidate.kind !== 'EVS' &&
      candidate.id !== sourceId,
  );

  const decide = (decision: 'CONFIRM' | 'REJECT' | 'PENDING') => onReview({ connectionId, decision });
  function correct() {
    const chosenCable = fields.cableId === (cableId ?? '') ? cableId : fields.cableId;
    const correction = { targetId: fields.targetId, cableId: chosenCable };
    onReview({ connectionId, decision: 'CORRECT', ...correction }, forgetSent);
  }

  // Both selects offer the current value even if it isn't listed. Otherwise, they would show their first option.
  return (
    <article className="import-connection">
      <div className="heading">
        <h3>
          {nameOf(sourceId)} → {nameOf(targetId)}{' '}
          <span className="soft">· {t('projectImport.partial.page', { page })}</span>
        </h3>
        <StatusBadge
          status={reviewTone(reviewStatus)}
          label={t(`projectImport.partial.status.${reviewStatus}`)}
        />
      </div>
      <p className="soft">
        {t('projectImport.partial.vectorEvidence', { count: segmentIds.length })} ·{' '}
        <a
          href={`${buildApiUrl(sourcePdfPath(sessionId))}#page=${page}`}
          target="_blank"
          rel="noopener noreferrer"
        >
          {t('projectImport.partial.viewSource')}
        </a>
      </p>
      <div className="actions">
        <RunButton
          className={isNext ? 'primary' : undefined}
          disabled={isDisabled}
          onClick={() => decide('CONFIRM')}
        >
          {t('projectImport.partial.confirm')}
        </RunButton>
        <RunButton disabled={isDisabled} onClick={() => decide('REJECT')}>
          {t('projectImport.partial.reject')}
        </RunButton>
        <RunButton disabled={isDisabled} onClick={() => decide('PENDING')}>
          {t('projectImport.partial.pending')}
        </RunButton>
      </div>
      <div className="import-correction">
        <label>
          {t('projectImport.partial.correctTarget')}
          <select value={fields.targetId} onChange={({ target }) => edit({ targetId: target.value })}>
            {targets.every(({ id }) => id !== targetId) && (
              <option value={targetId}>{nameOf(targetId)}</option>
            )}
            {targets.map(({ id, label }) => (
              <option key={id} value={id}>
                {label}
              </option>
            ))}
          </select>
        </label>
        <label>
          {t('projectImport.partial.correctCable')}
          <select value={fields.cableId} onChange={({ target }) => edit({ cableId: target.value })}>
            <option value="">{t('projectImport.partial.unknown')}</option>
            {cableId && cables.every(({ id }) => id !== cableId) && <option value={cableId}>?</option>}
            {cables.map(({ id, label }) => (
              <option key={id} value={id}>
                {label}
              </option>
            ))}
          </select>
        </label>
        <RunButton disabled={isDisabled || !isCorrected} onClick={correct}>
          {t('projectImport.partial.correct')}
        </RunButton>
      </div>
    </article>
  );
}
