import { useLayoutEffect } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import type { TechnicalPreview } from '../../core/contracts/editing.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { ignoreSecondTap } from '../../core/ui/ignoreSecondTap.ts';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useErrorText } from '../../core/ui/useErrorText.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useCableNames } from '../cables/useCableNames.ts';
import { listFields, listOutcomes, outcomeTexts } from './editForm.ts';
import {
  describeDifference,
  listDifferences,
  nameField,
  nameFieldValue,
  type ValueNames,
} from './nameFieldValue.ts';
import type { Previewed } from './useEditForm.ts';

interface Props {
  readonly projectId: string;
  readonly preview: Previewed;
  readonly names: ValueNames;
}

/** The effects of a technical change, for the user to read before confirming it. */
export function TechnicalReview({ projectId, preview, names }: Props) {
  useLayoutEffect(ignoreSecondTap, []);
  const { t } = useTexts();
  const errorText = useErrorText();
  const { changes, reason } = preview.asked;
  const { before, after, requiresRevision, blockers, dependencies } = preview.answer;
  const pending = changes.recheckPending ? names.row.pendingChanges?.changes : undefined;
  const differences = [
    ...listDifferences(preview.answer.changes.pendingBefore ?? {}, pending ?? {}),
    ...listDifferences(before, after, listFields(changes)),
  ];
  return (
    <section className="technical-review" tabIndex={-1} ref={takeLostFocus}>
      <h3>{t('editing.review')}</h3>
      {blockers.map((code) => (
        <p key={code} role="alert">
          {errorText(new ApiError(409, code))}
        </p>
      ))}
      {requiresRevision && <p className="work-warning">{t('editing.revisionRequired')}</p>}
      {listOutcomes(changes).map((outcome) => (
        <p key={outcome}>{t(outcomeTexts[outcome])}</p>
      ))}
      <FactList
        facts={[
          ...differences.map((line) => [nameField(line.field), describeDifference(line, names)] as const),
          ...listAddedMarkings(changes).map(
            ([number, marking]) =>
              [t('editing.extraDuct', { number }), nameFieldValue('extraMarkings', marking, names)] as const,
          ),
          [t('editing.reason'), reason],
        ]}
      />
      <Dependencies projectId={projectId} dependencies={dependencies} />
    </section>
  );
}

function Dependencies({
  projectId,
  dependencies,
}: Pick<Props, 'projectId'> & Pick<TechnicalPreview, 'dependencies'>) {
  const { t, tFirst } = useTexts();
  const { completed, bindings, cables, performedMontage, plans } = dependencies;
  const nameCable = useCableNames(projectId, cables);
  return (
    <ul className="dependencies">
      <li>{t('editing.completed', { count: completed })}</li>
      <li>{t('editing.bindings', { count: bindings.length })}</li>
      {cables.map((cable) => (
        <li key={cable.id}>
          {nameCable(cable)}
          {cable.rezizCount !== null && ` · ${cable.rezizCount}F`}
        </li>
      ))}
      {performedMontage > 0 && <li>{t('editing.montageFacts', { count: performedMontage })}</li>}
      {plans.map(({ id, revision, status }) => (
        <li key={id}>
          {t('editing.planRevision', { revision })} · {tFirst([`reziz.planStatuses.${status}`]) ?? status}
        </li>
      ))}
    </ul>
  );
}

/** Returns the markings of the added ducts with their numbers. The last number equals the new number of ducts. */
function listAddedMarkings({ ductCount, extraMarkings }: Previewed['asked']['changes']) {
  if (!Array.isArray(extraMarkings)) return [];
  const first = Number(ductCount) - extraMarkings.length + 1;
  return extraMarkings.map((marking: unknown, index) => [first + index, marking] as const);
}
