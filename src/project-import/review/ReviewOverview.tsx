import { Check, CircleDashed } from 'lucide-react';
import { useId } from 'react';
import type { ImportCounts, ReviewSummary } from '../../core/contracts/projectImports.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ReviewTools } from './SmartReviewStep.tsx';

interface Props {
  readonly summary: ReviewSummary;
  /** Whether the project exists or the import was cancelled, so that nothing can be accepted any more. */
  readonly isClosed: boolean;
  readonly counts: ImportCounts;
  readonly projectName: string;
  readonly tools: ReviewTools;
  /** Whether the screen is wide enough to show the PDF beside the findings. */
  readonly hasRoom: boolean;
  readonly onFixIssues: () => void;
  readonly onAcceptResult: () => void;
}

/** Shows the progress of the review, the numbers of objects, and the button to accept the result. */
export function ReviewOverview(props: Props) {
  const { summary, isClosed, counts, projectName, tools, hasRoom, onFixIssues, onAcceptResult } = props;
  const { t } = useTexts();
  const { redOpen, yellowOpen } = summary.counts;
  const readinessId = useId();
  const tiles = [
    [counts.kvzs, 'preview.metrics.kvz'],
    [counts.schachts, 'preview.metrics.schacht'],
    [counts.muffes, 'preview.metrics.muffe'],
    [counts.evsUnits, 'preview.metrics.evs'],
    [counts.cables, 'preview.metrics.cables'],
    [counts.spliceMapRows, 'preview.metrics.spliceRows'],
    [redOpen, 'smartReview.redCount'],
    [yellowOpen, 'smartReview.yellowCount'],
  ] as const;
  const checks = [
    [summary.checks.structureRecognized, 'checkStructure'],
    [summary.checks.cablesVerified, 'checkCables'],
    [summary.checks.topologyReconstructed, 'checkTopology'],
  ] as const;
  const heading = (
    <div className="heading">
      <h2>{t('projectImport.smartReview.overviewHeading')}</h2>
      {!isClosed && <Readiness id={readinessId} summary={summary} />}
      <span className="soft">
        {projectName} · {t('projectImport.smartReview.revision', { rev: summary.reviewRevision ?? 0 })}
      </span>
    </div>
  );
  const content = (
    <>
      <div className="actions">
        <button type="button" onClick={onFixIssues}>
          {t('projectImport.smartReview.actionFixIssues')}
        </button>
        <button type="button" onClick={tools.onOpenFullProject}>
          {t('projectImport.smartReview.actionInspectAll')}
        </button>
        <RunButton
          className={summary.canAcceptResult ? 'primary' : undefined}
          aria-describedby={isClosed ? undefined : readinessId}
          disabled={!tools.canSend || !summary.canAcceptResult}
          onClick={onAcceptResult}
        >
          {t('projectImport.smartReview.actionAcceptResult')}
        </RunButton>
      </div>
      <ul className="import-review-tiles">
        {tiles.map(([count, text]) => (
          <li key={text}>
            <b>{count}</b> <span>{t(`projectImport.${text}`)}</span>
          </li>
        ))}
      </ul>
      <ul className="import-review-checks">
        {checks.map(([isDone, text]) => (
          <li key={text} className={`badge ${isDone ? 'completed' : 'pending'}`}>
            {isDone ? <Check size={14} aria-hidden /> : <CircleDashed size={14} aria-hidden />}
            {t(`projectImport.smartReview.${text}`)}
          </li>
        ))}
      </ul>
    </>
  );
  if (hasRoom) {
    return (
      <section className="panel import-review-overview">
        {heading}
        {content}
      </section>
    );
  }
  // Collapsed on a phone, so that the findings come first, until the result can be accepted.
  return (
    <CollapsibleSection
      key={String(summary.canAcceptResult)}
      className="import-review-overview"
      title={heading}
      open={summary.canAcceptResult}
    >
      {content}
    </CollapsibleSection>
  );
}

/** Shows whether the result can be accepted, and if not, why. */
function Readiness({ id, summary }: Pick<Props, 'summary'> & { readonly id: string }) {
  const { t } = useTexts();
  const { canAcceptResult, counts } = summary;
  const [look, text] = canAcceptResult
    ? ['completed', t('projectImport.smartReview.statusReady')]
    : counts.redOpen > 0
      ? ['needs_review', t('projectImport.smartReview.statusConflicts', { count: counts.redOpen })]
      : [
          'pending',
          t('projectImport.smartReview.statusPendingGroups', { count: counts.derivedGroupsPending }),
        ];
  return (
    <span id={id} className={`badge ${look}`}>
      {text}
    </span>
  );
}
