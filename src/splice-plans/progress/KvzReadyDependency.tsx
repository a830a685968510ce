import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { KvzReadyInput } from '../../core/contracts/planning.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { usePlanAnswer } from '../../editing/writing/useFibreWrite.ts';
import { useOptimisticCheckbox } from '../../editing/writing/useOptimisticCheckbox.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { planPathOf, planQueryOf } from '../planKinds.ts';
import { type SplicePlace, searchSplice } from '../planSplices.ts';
import { searchPlanPart } from '../searchPlan.ts';
import './progress.css';

interface Props {
  readonly projectId: string;
  readonly assignment: SplicePlace & { readonly requiresKvzReady: boolean };
  /** The name of the splice, for screen readers. */
  readonly label: string;
  /** The plan's version. */
  readonly version: number;
  readonly editable: boolean;
}

/** Checkbox for whether a splice has to wait until its cabinet is ready. */
export function KvzReadyDependency(props: Props) {
  const { projectId, assignment, label, version: planVersion, editable } = props;
  const { t } = useTexts();
  const { id, planId, popId, requiresKvzReady } = assignment;
  const write = useServerWrite('splicePlan', { onAnswer: usePlanAnswer() });
  const path = apiPath`/projects/${projectId}/work/dependencies/${id}`;
  const plan = { kind: popId === undefined ? 'Muffe' : 'Pop', projectId, planId } as const;
  const box = useOptimisticCheckbox({
    write,
    checked: requiresKvzReady,
    version: planVersion,
    disabled: !editable,
    createWrite: (isRequired, version) =>
      serverWrite<KvzReadyInput>(
        'PATCH',
        path,
        { version, requiresKvzReady: isRequired },
        searchPlanPart(
          planQueryOf(plan),
          searchSplice(projectId, assignment, (now) => now.requiresKvzReady === isRequired),
        ),
        { versionOf: planPathOf(plan) },
      ),
  });
  if (!editable && !requiresKvzReady) return null;
  return (
    <div className="kvz-dependency">
      <label className={editable ? undefined : 'told'}>
        <input {...box} aria-label={`${t('work.dependency')}: ${label}`} />
        <span aria-hidden>{t('work.dependency')}</span>
      </label>
      {write.isPending && <SavingNote />}
      <ErrorAlert error={write.error} />
    </div>
  );
}
