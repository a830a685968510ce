/*
 * Derives one verdict from the session and the diff, and shows it above the panels for errors,
 * existing projects and warnings. The verdict is computed anew on each render, so a tick or a
 * typed name takes effect as soon as the caller passes it back in. No state is kept here.
 */
import type { ImportDiff, ImportSession } from '../../core/contracts/projectImports.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { isClosed } from '../wizard/importSteps.ts';
import { ExistingProjects } from './ExistingProjects.tsx';
import { ImportErrors } from './ImportErrors.tsx';
import { ImportWarnings } from './ImportWarnings.tsx';
import { isSeparateCopyValid } from './isSeparateCopyValid.ts';
import { StatusLine } from './StatusLine.tsx';
import '../shared/importCounts.css';
import './validation.css';

interface Props {
  readonly session: ImportSession;
  readonly diff: ImportDiff;
  /**
   * This goes to the warnings panel only and doesn't affect the verdict.
   */
  readonly warningsAcknowledged: boolean;
  readonly onAcknowledgeChange: (acknowledged: boolean) => void;
  readonly allowSeparateProjectCopy: boolean;
  readonly onAllowSeparateProjectCopyChange: (allowed: boolean) => void;
  readonly separateProjectName: string;
  readonly onSeparateProjectNameChange: (name: string) => void;
}

/**
 * Shows the errors and warnings of an import and the existing projects that match it. The user acknowledges the
 * warnings, and may choose to create a separate project.
 */
export function ValidationStep(props: Props) {
  const { session, diff, warningsAcknowledged, onAcknowledgeChange } = props;
  const { allowSeparateProjectCopy: isChosen, separateProjectName: name } = props;
  const { t } = useTexts();
  const { errors, warnings, summary, sourceType } = session;
  const { errorCount, warningCount, infoCount, reviewRequiredCount = 0 } = summary.counts;
  // Summaries without a list of assignments count as having none open.
  const unresolvedCount = summary.unresolvedAssignments?.length ?? 0;
  // A PDF may still have groups to accept, which none of the numbers below include.
  const isReviewed = session.reviewSummary?.canAcceptResult !== false;
  // All three parts must hold. A missing review summary counts as reviewed, since only an explicit
  // false prevents it. A matching project is no obstacle once the separate copy is chosen and has
  // a valid name, but such a copy can't make up for a blocked summary.
  const canContinue =
    isReviewed && !isBlocked(summary) && (diff.canApply || isSeparateCopyValid(diff, { isChosen, name }));
  // For other sources the row of open reviews gets null instead of a number. The number still
  // counts in isBlocked: a value of 1 blocks any import.
  const isPdf = sourceType === 'PDF_RECOGNITION';
  // A closed import gets no verdict. The choice of a separate project is locked by the approved
  // status alone.
  return (
    <>
      <section className="panel">
        <h2>{t('projectImport.validation.heading')}</h2>
        <FactList
          className="import-counts"
          facts={[
            [t('projectImport.validation.errorsCount'), errorCount],
            [t('projectImport.validation.warningsCount'), warningCount],
            [t('projectImport.validation.infosCount'), infoCount],
            [t('projectImport.validation.unresolvedCount'), unresolvedCount],
            [t('projectImport.validation.reviewRequiredCount'), isPdf ? reviewRequiredCount : null],
          ]}
        />
        {!isClosed(session) && (
          <StatusLine
            isGood={canContinue}
            text={t(`projectImport.validation.${canContinue ? 'canContinueYes' : 'canContinueNo'}`)}
          />
        )}
      </section>
      <ImportErrors errors={errors} />
      <ExistingProjects
        diff={diff}
        isLocked={session.status === 'APPROVED'}
        isChosen={isChosen}
        onChoose={props.onAllowSeparateProjectCopyChange}
        name={name}
        onNameChange={props.onSeparateProjectNameChange}
      />
      <ImportWarnings
        warnings={warnings}
        isClosed={isClosed(session)}
        isAcknowledged={warningsAcknowledged}
        onAcknowledge={onAcknowledgeChange}
      />
    </>
  );
}

/**
 * One obstacle is enough to block. The optional fields block only by an explicit value: with valid
 * true, no errors and everything optional missing, the result is false. The canApply read here
 * belongs to the summary and is separate from the one in the diff, which a separate copy can
 * outweigh.
 */
function isBlocked(summary: ImportSession['summary']): boolean {
  const { valid, canApply, requiresResolutionBeforeApply, unresolvedAssignments = [], counts } = summary;
  return (
    !valid ||
    canApply === false ||
    requiresResolutionBeforeApply === true ||
    unresolvedAssignments.length > 0 ||
    counts.errorCount > 0 ||
    (counts.reviewRequiredCount ?? 0) > 0
  );
}
