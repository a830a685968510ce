import { FileText, Waypoints } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import type { AuditFinding } from '../../core/contracts/projectAudit.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { DecisionButton } from '../../editing/reason/DecisionButton.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { topologyLink } from '../documentPaths.ts';
import { joinNames } from '../planning/names.ts';
import { formatSourceValue } from '../workspace/sourceFields.ts';

export type Variant = 'TEXT' | 'GRAPHIC';

interface Props {
  readonly projectId: string;
  readonly finding: AuditFinding;
  readonly reason: Reason;
  readonly isBusy: boolean;
  /** Called without a variant if the user only comments on the finding. */
  readonly onDecide: (variant?: Variant) => void;
}

/** A finding of the audit: data that the document doesn't prove, or about which it contradicts itself. */
export function FindingCard({ projectId, finding, reason, isBusy, onDecide }: Props) {
  const { t, tFirst, locale } = useTexts();
  const [variant, setVariant] = useState<Variant | ''>('');
  const { type, priority, category, status, evidenceClass, fields, missing, documentId } = finding;
  const { resolution, sourceCable, targetCable, conflictEvidence, sources } = finding;
  const isContradiction = type === 'SOURCE_CONTRADICTION';
  // Fixed at the first render, so that the section doesn't close as soon as the user has decided.
  const [isDue] = useState(isContradiction && status !== 'CONFIRMED' && status !== 'REJECTED');
  const nameType = tFirst([`topology.kinds.${type}`]) ?? String(type);
  const title = [fields.cableDesignation, fields.kvzNumber, fields.ownerDesignation].find(Boolean);
  const readings = [
    { label: t('projectAudit.valueA'), place: conflictEvidence?.valueA.source },
    { label: t('projectAudit.valueB'), place: conflictEvidence?.valueB.source },
  ];
  const places = new Map<string, string>();
  // The readings come first, since each link is only shown once and their labels say more than "show source".
  for (const { label, place } of [
    ...readings,
    ...sources.map((source) => ({ label: t('reference.showSource'), place: source })),
  ]) {
    const link = place && topologyLink(projectId, documentId, place);
    const name = place && `${label} · ${t('documents.pageNumber', { page: place.pageNumber })}`;
    if (link && name && !places.has(link)) places.set(link, name);
  }
  return (
    <li ref={focusParentOnUnmount} className="panel">
      <div className="heading">
        <h3>{joinNames([String(title ?? '')]) || nameType}</h3>
        <StatusBadge
          status={priority === 'BLOCKER' ? 'blocked' : priority === 'HIGH' ? 'pending' : ''}
          label={t(`projectAudit.priority.${priority}`)}
        />
      </div>
      <p className="soft">
        {[
          title ? nameType : '',
          t(`topology.states.${category}`),
          t(`projectAudit.evidence.${evidenceClass}`),
          status && t(`topology.states.${status}`),
          joinNames([asText(fields.schachtNumber), asText(fields.ownerDesignation)]),
        ]
          .filter(Boolean)
          .join(' · ')}
      </p>
      {resolution && (
        <p>
          {joinNames([sourceCable]) || '—'} → {joinNames([targetCable]) || '—'} ·{' '}
          {tFirst([`topology.states.${resolution.documentStatus}`]) ?? resolution.documentStatus}
        </p>
      )}
      {conflictEvidence && (
        <p>
          {t('projectAudit.valueA')}: <b>{formatSourceValue('', conflictEvidence.valueA.value, locale)}</b> ·{' '}
          {t('projectAudit.valueB')}: <b>{formatSourceValue('', conflictEvidence.valueB.value, locale)}</b>
        </p>
      )}
      {missing.length > 0 && (
        <p>
          {t('projectAudit.required')}:{' '}
          {missing
            .map((code) => tFirst([`projectAudit.needed.${code}`, `topology.reasons.${code}`]) ?? code)
            .join(' · ')}
        </p>
      )}
      <div className="finding-folds">
        <CollapsibleSection title={t('planning.sources')} open={isContradiction}>
          <div className="finding-places">
            {[...places].map(([link, name]) => (
              <Link key={link} className="plan-link" to={link}>
                <FileText size={18} aria-hidden />
                {name}
              </Link>
            ))}
            <Link className="plan-link" to={topologyLink(projectId, documentId)}>
              <Waypoints size={18} aria-hidden />
              {t('projectAudit.editTopology')}
            </Link>
          </div>
        </CollapsibleSection>
        <CollapsibleSection title={t('topology.manualReview')} open={isDue}>
          {isContradiction && (
            <label>
              {t('projectAudit.variant')}
              <select
                value={variant}
                onChange={({ target: { value } }) =>
                  setVariant(value === 'TEXT' || value === 'GRAPHIC' ? value : '')
                }
              >
                <option value="">{t('topology.choose')}</option>
                <option value="TEXT">{t('projectAudit.valueA')}</option>
                <option value="GRAPHIC">{t('projectAudit.valueB')}</option>
              </select>
            </label>
          )}
          <div className="actions">
            {isContradiction && (
              <DecisionButton
                reason={reason}
                disabled={isBusy || variant === ''}
                onClick={() => variant !== '' && onDecide(variant)}
              >
                {t('projectAudit.confirmVariant')}
              </DecisionButton>
            )}
            <DecisionButton reason={reason} disabled={isBusy} onClick={() => onDecide()}>
              {t('projectAudit.comment')}
            </DecisionButton>
          </div>
        </CollapsibleSection>
      </div>
    </li>
  );
}

function asText(value: unknown): string {
  return value == null ? '' : String(value);
}
