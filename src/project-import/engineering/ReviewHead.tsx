/*
 * Builds the head of the review from four pieces: source, status, counters and the way back. Each
 * piece is created once and then placed in one of two layouts, a panel on wide screens or a
 * collapsible section on narrow ones. In the narrow layout the status serves as the section's
 * title. For a closed import the status is `false`, so the general title takes its place.
 */
import { Undo2 } from 'lucide-react';
import type { EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useMediaQuery } from '../../core/platform/useMediaQuery.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { StatusLine } from '../finish/StatusLine.tsx';
import { isClosed } from '../wizard/importSteps.ts';
import type { Undo } from './useUndo.ts';

interface Props {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  /**
   * Brings its own `canUndo`, separate from the one in `review`; the undo button depends on both.
   */
  readonly undo: Undo;
  readonly onUndo: () => void;
}

/** Shows the project's name, the state of its review and the undo button. */
export function ReviewHead({ session, review, undo, onUndo }: Props) {
  const { t } = useTexts();
  // From 820 pixels of width the panel is used, below that the collapsible section.
  const hasRoom = useMediaQuery('(min-width: 820px)');
  const { projectName, locality, metrics, canApply, canUndo, lastUndoSummary } = review;
  // Each entry holds the metric's name, its count and a CSS class. The class applies only to
  // counts above zero: 2 blockers get `is-blocking`, 0 blockers get no class. `as const` keeps the
  // names as literal types, so the translation keys built from them stay narrower than a plain
  // string.
  const counts = [
    ['objects', metrics.objectsCount, ''],
    ['cables', metrics.cablesCount, ''],
    ['splices', metrics.activeSplicesCount, ''],
    ['reserves', metrics.reservesCount, ''],
    ['blockers', metrics.blockerCount, 'is-blocking'],
    ['reviews', metrics.reviewRequiredCount, 'is-open'],
    ['infos', metrics.infoCount, ''],
  ] as const;
  // Renamed to match the placeholders that the `needsResolution` text receives.
  const { blockerCount: blockers, reviewRequiredCount: reviews } = metrics;
  // A closed import has nothing left to resolve.
  const status = !isClosed(session) && (
    <StatusLine
      isGood={canApply}
      text={
        canApply
          ? t('projectImport.engineering.readyToApprove')
          : t('projectImport.engineering.needsResolution', { blockers, reviews })
      }
    />
  );
  // Without a project name, the name of the imported file identifies the project. The locality and
  // its separator appear together or not at all.
  const source = (
    <p className="soft">
      <b>{projectName || session.sourceFilename}</b>
      {locality && ` · ${locality}`} · {t('projectImport.engineering.recognitionDone')}
    </p>
  );
  const counters = (
    <dl className="import-engineering-counts">
      {counts.map(([name, count, look]) => (
        <div key={name} className={count > 0 ? look : undefined}>
          <dt>{t(`projectImport.engineering.metrics.${name}`)}</dt>
          <dd>{count}</dd>
        </div>
      ))}
    </dl>
  );
  // The review decides whether the undo block appears at all, and `undo.canUndo` whether its
  // button can be pressed. The button can therefore be visible but disabled. The summary of the
  // last step is shown only if there is one.
  const wayBack = canUndo && (
    <div className="import-undo">
      <RunButton disabled={!undo.canUndo} onClick={onUndo}>
        <Undo2 size={20} aria-hidden />
        {t('projectImport.engineering.actions.undoLast')}
      </RunButton>
      {lastUndoSummary && <small>{lastUndoSummary}</small>}
    </div>
  );
  // Both layouts reuse the same pieces, so a change to a piece shows up in both. The narrow one
  // keeps a separate `h2`, because the section's title may be the status instead of a heading
  // text.
  if (hasRoom) {
    return (
      <header className="panel import-engineering-head">
        <div>
          <h2>{t('projectImport.engineering.title')}</h2>
          {source}
        </div>
        <div>
          {status}
          {counters}
        </div>
        {wayBack}
      </header>
    );
  }
  // Collapsed on a phone, so that the tasks start further up.
  return (
    <>
      <h2 className="read-out">{t('projectImport.engineering.title')}</h2>
      <CollapsibleSection
        className="import-engineering-head"
        title={status || t('projectImport.engineering.title')}
      >
        {source}
        {counters}
        {wayBack}
      </CollapsibleSection>
    </>
  );
}
