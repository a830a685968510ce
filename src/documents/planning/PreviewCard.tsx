import { FileText } from 'lucide-react';
import { Link } from 'react-router';
import type { PlanningPreview } from '../../core/contracts/documentPlanning.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { DecisionButton } from '../../editing/reason/DecisionButton.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameKind } from './names.ts';

interface Props {
  readonly projectId: string;
  readonly preview: PlanningPreview;
  readonly reason: Reason;
  readonly isBusy: boolean;
  readonly onGenerate: () => void;
}

/** Shows the splices that an import would propose, and a button to propose them. */
export function PreviewCard({ projectId, preview, reason, isBusy, onGenerate }: Props) {
  const { t, tFirst } = useTexts();
  const cables = useProjectCables(projectId);
  const { sourceDocumentId, candidates, diagnostics, requiresRevision } = preview;
  return (
    <div className="preview" role="status">
      <div className="heading">
        <h3>{t('planning.previewSummary', { count: candidates.length, review: diagnostics.length })}</h3>
        <Link className="plan-link" to={`/projects/${projectId}/documents/${sourceDocumentId}?tab=import`}>
          <FileText size={18} aria-hidden />
          {t('reference.showSource')}
        </Link>
      </div>
      <ul className="rows">
        {candidates.map((candidate) => (
          <li key={candidate.key} className={candidate.category === 'CONFLICT' ? 'field-error' : undefined}>
            <span className="grow">
              {describeTubes(candidate, cables)}
              <small>
                {nameKind(candidate.kind)} · {t(`planning.status.${candidate.category}`)}
                {candidate.context.plannedEvsNumber != null && ` · EVS ${candidate.context.plannedEvsNumber}`}
                {candidate.existingId && ` · ${t('planning.reused')}`}
              </small>
            </span>
          </li>
        ))}
        {diagnostics.map(({ sourceKey, category, reason }) => (
          <li key={`${sourceKey} ${reason}`}>
            {t(`planning.status.${category}`)} · {tFirst([`planning.diagnostics.${reason}`]) ?? reason}
          </li>
        ))}
      </ul>
      {requiresRevision && <p role="alert">{t('planning.requiresRevision')}</p>}
      <div className="actions">
        <DecisionButton
          className="primary"
          reason={reason}
          isRunning={isBusy}
          disabled={requiresRevision || candidates.length === 0}
          onClick={onGenerate}
        >
          {t('planning.generate')}
        </DecisionButton>
      </div>
    </div>
  );
}

/** Returns a text like "C1 · HK-Bd 4 · 12F → C5 · Bd 1 · 12F". */
function describeTubes(
  { context }: PlanningPreview['candidates'][number],
  cables: readonly KnownCable[],
): string {
  const { incomingCable, hk, incomingFibers, outgoingCable, bd, outgoingFibers } = context;
  const source = [
    nameMentionedCableBesideEnds({ label: incomingCable }, cables),
    nameTube(hk ?? '—', undefined, 'source'),
    `${incomingFibers ?? '—'}F`,
  ].join(' · ');
  if (!outgoingCable) return source;
  const target = [
    nameMentionedCableBesideEnds({ label: outgoingCable }, cables),
    nameTube(bd ?? '—', undefined, 'target'),
    `${outgoingFibers ?? '—'}F`,
  ].join(' · ');
  return `${source} → ${target}`;
}
