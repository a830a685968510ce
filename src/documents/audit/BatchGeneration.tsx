import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { AUDIT_SCOPES, type AuditBatch, type AuditScope } from '../../core/contracts/projectAudit.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { chosenObjectQuery } from '../../editing/pickers/chosenObjectQuery.ts';
import { DecisionButton } from '../../editing/reason/DecisionButton.tsx';
import { SharedReasonField } from '../../editing/reason/SharedReasonField.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { SourceSelect } from '../planning/SourceSelect.tsx';
import { nameItem } from './auditPaths.ts';
import type { ShownBatch } from './useAuditBatch.ts';
import { useAuditSource } from './useAuditSource.ts';
import { useInventory } from './useInventory.ts';

interface Props {
  readonly projectId: string;
  readonly batch: ShownBatch;
  readonly reason: Reason;
}

/**
 * Proposes splices for all closures and POPs of a project, or for those around one object. They are processed one
 * after the other, and the user confirms each of them.
 */
export function BatchGeneration({ projectId, batch, reason }: Props) {
  const { t } = useTexts();
  const source = useAuditSource();
  const [kind, setKind] = useState<AuditScope>('Project');
  const [objectId, setObjectId] = useState('');
  const { isReady, isBusy } = batch;
  const isScopeChosen = kind === 'Project' || objectId !== '';
  return (
    <section className="panel">
      <h3>{t('projectAudit.generate')}</h3>
      {batch.batch && <BatchProgress projectId={projectId} batch={batch.batch} shown={batch} />}
      {batch.batch && <QueryState query={batch.query} />}
      <ErrorAlert error={batch.error} />
      {!isReady && (
        <>
          <SourceSelect projectId={projectId} value={source.id} onChange={source.choose} />
          <label>
            {t('projectAudit.scope')}
            <select
              value={kind}
              onChange={({ target }) => {
                setKind(AUDIT_SCOPES.find((scope) => scope === target.value) ?? 'Project');
                setObjectId('');
              }}
            >
              {AUDIT_SCOPES.map((scope) => (
                <option key={scope} value={scope}>
                  {t(`projectAudit.kinds.${scope}`)}
                </option>
              ))}
            </select>
          </label>
          {kind !== 'Project' && (
            <ScopeObject
              key={kind}
              projectId={projectId}
              kind={kind}
              value={objectId}
              onChange={setObjectId}
            />
          )}
          <SharedReasonField reason={reason} />
          <div className="actions">
            <DecisionButton
              className="primary"
              reason={reason}
              isRunning={isBusy}
              disabled={source.id === '' || !isScopeChosen}
              onClick={() =>
                batch.prepare(
                  {
                    applicationId: source.id,
                    scope: { kind, ...(kind !== 'Project' && { id: objectId }) },
                    reason: reason.text,
                  },
                  reason.markUsed,
                )
              }
            >
              {t('projectAudit.prepare')}
            </DecisionButton>
          </div>
        </>
      )}
      <div className="actions">
        <GatedButton
          disabledReason={batch.canResume ? undefined : t('projectAudit.nothingPrepared')}
          disabled={isBusy}
          onClick={batch.resume}
        >
          {t('projectAudit.resume')}
        </GatedButton>
      </div>
    </section>
  );
}

interface ScopeProps {
  readonly projectId: string;
  readonly kind: Exclude<AuditScope, 'Project'>;
  readonly value: string;
  readonly onChange: (id: string) => void;
}

function ScopeObject({ projectId, kind, value, onChange }: ScopeProps) {
  const { t } = useTexts();
  const [{ search, page }, setView] = useState({ search: '', page: 1 });
  const { query, cables } = useInventory(projectId, kind, page, search);
  function show(view: { readonly search: string; readonly page: number }) {
    setView(view);
    onChange('');
  }
  return (
    <PagedSelect
      label={t('projectAudit.objectId')}
      noneLabel={t('topology.choose')}
      query={query}
      page={page}
      onPage={(next) => show({ search, page: next })}
      search={{ value: search, onChange: (text) => show({ search: text, page: 1 }) }}
      value={value}
      onChange={onChange}
      describe={(item) => nameItem(item, kind, cables) || t(`projectAudit.kinds.${kind}`)}
    />
  );
}

interface ProgressProps {
  readonly projectId: string;
  readonly batch: AuditBatch;
  readonly shown: ShownBatch;
}

function BatchProgress({ projectId, batch, shown }: ProgressProps) {
  const { t } = useTexts();
  const { cursor, total, created, reused, status, stale, next } = batch;
  return (
    <>
      <p role="status">
        {t('projectAudit.progress', { done: cursor, total, created, reused })} ·{' '}
        {t(`projectAudit.states.${status}`)}
      </p>
      {stale && <p role="alert">{t('errors.STALE_WRITE')}</p>}
      {next && <NextOwner projectId={projectId} next={next} />}
      {status === 'READY' && (
        <div className="actions">
          <RunButton
            className="primary"
            isRunning={shown.isBusy}
            disabled={stale}
            onClick={() => shown.step('APPLY_NEXT')}
          >
            {t('projectAudit.nextBatch')}
          </RunButton>
          <RunButton disabled={shown.isBusy} onClick={() => shown.step('CANCEL')}>
            {t('projectAudit.cancel')}
          </RunButton>
        </div>
      )}
    </>
  );
}

interface NextProps {
  readonly projectId: string;
  readonly next: NonNullable<AuditBatch['next']>;
}

function NextOwner({ projectId, next }: NextProps) {
  const { t } = useTexts();
  const { ownerType, ownerId, candidates, review, unresolved, requiresRevision } = next;
  const kind = ownerType === 'Pop' ? 'Pop' : 'Muffe';
  const { data } = useQuery(chosenObjectQuery(projectId, kind, ownerId));
  const name = cleanLabel(data?.selected?.label, shortenUuid(ownerId).primary);
  return (
    <div>
      <b>{joinKind(t(`projectAudit.kinds.${kind}`), name)}</b>
      <p>
        {t('projectAudit.candidates')}: {candidates} · {t('planning.status.REVIEW')}: {review} ·{' '}
        {t('projectAudit.evidence.UNRESOLVED')}: {unresolved}
      </p>
      {requiresRevision && <p className="work-warning">{t('planning.requiresRevision')}</p>}
    </div>
  );
}
