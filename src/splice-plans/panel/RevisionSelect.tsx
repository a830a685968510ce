import { useQuery } from '@tanstack/react-query';
import type { PlanRevision } from '../../core/contracts/planning.ts';
import { CommittedSelect } from '../../core/ui/CommittedSelect.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { type PlanKindEntry, planQuery } from '../planKinds.ts';

interface Props {
  readonly kind: PlanKindEntry<PlanRevision>;
  readonly projectId: string;
  /** The revisions on the current page of the list. The chosen revision may be on another page. */
  readonly revisions: readonly PlanRevision[];
  readonly value: string;
  readonly onChange: (planId: string) => void;
}

export function RevisionSelect({ kind, projectId, revisions, value, onChange }: Props) {
  const { t } = useTexts();
  // Only reads the cache: `PlanDetail` fetches the plan.
  const { data: shown } = useQuery({ ...planQuery(kind, projectId, value), enabled: false });
  const isElsewhere = !revisions.some(({ id }) => id === value);

  function describe({ revision, status, active }: PlanRevision): string {
    const words = [revision, t(`reziz.planStatuses.${status}`), active && t('reziz.activePlan')];
    return words.filter(Boolean).join(' · ');
  }
  return (
    <CommittedSelect label={t('reziz.revision')} value={value} onChange={onChange}>
      {isElsewhere && <option value={value}>{shown ? describe(shown) : '…'}</option>}
      {revisions.map((revision) => (
        <option key={revision.id} value={revision.id}>
          {describe(revision)}
        </option>
      ))}
    </CommittedSelect>
  );
}
