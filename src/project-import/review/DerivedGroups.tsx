import { useRef } from 'react';
import {
  ALL_SAFE_DERIVED,
  type BalanceEntry,
  type DerivedGroup,
  type ReviewSummary,
} from '../../core/contracts/projectImports.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { translate } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ReviewTools } from './SmartReviewStep.tsx';

interface Props {
  readonly summary: ReviewSummary;
  readonly tools: ReviewTools;
}

/**
 * Lists the values that the service has derived from the PDF. The user accepts them group by group, or all groups
 * without a conflict together.
 */
export function DerivedGroups({ summary, tools }: Props) {
  const { t } = useTexts();
  return (
    <section className="import-review-part">
      <div className="heading">
        <h2>{t('projectImport.smartReview.derivedHeading')}</h2>
        <RunButton
          className={summary.canAcceptAllDerived && summary.counts.redOpen === 0 ? 'primary' : undefined}
          disabled={!tools.canSend || !summary.canAcceptAllDerived}
          onClick={() => tools.send({ type: 'ACCEPT_DERIVED_GROUP', group: ALL_SAFE_DERIVED })}
        >
          {t('projectImport.smartReview.acceptAllDerived')}
        </RunButton>
      </div>
      <p className="soft">{t('projectImport.smartReview.derivedHint')}</p>
      {summary.derivedGroups.map((group) => (
        <GroupCard key={group.group} group={group} tools={tools} />
      ))}
    </section>
  );
}

function GroupCard({ group, tools }: { readonly group: DerivedGroup; readonly tools: ReviewTools }) {
  const { t, tFirst } = useTexts();
  const card = useRef<HTMLElement>(null);
  useFocusWhenLost(card, String(group.accepted));
  const title = tFirst([`projectImport.smartReview.groups.${group.titleKey}`]) ?? group.group;
  const { page = 1, region = null } = group;
  return (
    <article
      ref={card}
      tabIndex={-1}
      className={`panel import-finding ${group.accepted ? 'is-settled' : 'is-note'}`}
    >
      <div className="heading">
        <h3>{title}</h3>
        <span className={`badge ${group.accepted ? 'completed' : 'pending'}`}>
          {t(`projectImport.smartReview.${group.accepted ? 'groupAccepted' : 'groupCalculated'}`)}
        </span>
      </div>
      <GroupDetails group={group} />
      <div className="actions">
        {!group.accepted && (
          <RunButton
            disabled={!tools.canSend || !group.canGroupAccept}
            onClick={() => tools.send({ type: 'ACCEPT_DERIVED_GROUP', group: group.group })}
          >
            {t('projectImport.smartReview.acceptGroup')}
          </RunButton>
        )}
        <button type="button" onClick={tools.onOpenFullProject}>
          {t('projectImport.smartReview.inspectDetails')}
        </button>
        {tools.onShowInPdf && (
          <button type="button" onClick={() => tools.onShowInPdf?.({ page, region, label: title })}>
            {t('projectImport.smartReview.viewInPdf')}
          </button>
        )}
      </div>
    </article>
  );
}

function GroupDetails({
  group: { group, itemCount, conflictCount, details },
}: {
  readonly group: DerivedGroup;
}) {
  const { t } = useTexts();
  switch (group) {
    case 'DERIVED_EVS_SEQUENCE':
      return (
        <ul className="import-group-facts">
          <li>EVS: {details.evsCount ?? 0}</li>
          <li>
            {t('projectImport.smartReview.proposedAssignments')}: {details.proposedAssignments ?? itemCount}
          </li>
          <li>
            {t('projectImport.smartReview.conflicts')}: {conflictCount}
          </li>
          <li className="badge">Sequential C1A → C3B</li>
        </ul>
      );
    case 'DERIVED_VECTOR_TRANSIT':
      return (
        <ul className="import-group-facts">
          <li>Muffe: {(details.muffes ?? []).join(', ')}</li>
          <li>
            {t('projectImport.smartReview.transitCount')}: {itemCount}
          </li>
          <li className="soft">{(details.cables ?? []).join(', ')}</li>
        </ul>
      );
    default:
      return (
        <ul className="import-group-facts">
          {(details.entries ?? []).map((entry) => (
            <li key={entry.kvzNumber}>{describeBalance(entry)}</li>
          ))}
        </ul>
      );
  }
}

function describeBalance({
  kvzNumber,
  cableCapacityTubes,
  activeTubes,
  proposedReserveTubes: tubes,
}: BalanceEntry): string {
  return [
    `${kvzNumber}: ${translate('projectImport.smartReview.capacity')} ${cableCapacityTubes}`,
    `${translate('projectImport.smartReview.active')} ${activeTubes}`,
    tubes.length > 0 &&
      `${translate('projectImport.smartReview.proposedReserve')} Bd ${tubes[0]}–${tubes.at(-1)} (${tubes.length})`,
  ]
    .filter(Boolean)
    .join(' · ');
}
