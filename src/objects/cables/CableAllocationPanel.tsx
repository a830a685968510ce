import { useQuery } from '@tanstack/react-query';
import type { CableAllocations, CableConnection } from '../../core/contracts/cables.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { cableAllocationsQuery } from '../../editing/cables/cableQueries.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly cable: CableConnection;
  readonly name: string;
}

/** How the approved plans use the tubes of a cable. */
export function CableAllocationPanel({ cable, name }: Props) {
  const { t } = useTexts();
  const { rezizCount, tubeCount } = cable;
  const allocations = useQuery(cableAllocationsQuery(cable));
  const summary = [
    name,
    rezizCount === null ? t('reserveAllocation.capacityUnknown') : `${rezizCount}F`,
    t('reserveAllocation.moduleCount', { count: tubeCount ?? 0 }),
  ];
  return (
    <section className="panel">
      <h2>{t('reserveAllocation.cableSummary')}</h2>
      <p>{summary.join(' · ')}</p>
      {allocations.data?.plans.length === 0 && (
        <p className="soft">{t('reserveAllocation.noApprovedPlan')}</p>
      )}
      {allocations.data?.plans.map((plan) => (
        <PlanAllocation key={plan.planId} plan={plan} />
      ))}
      <QueryState query={allocations} />
    </section>
  );
}

function PlanAllocation({ plan }: { readonly plan: CableAllocations['plans'][number] }) {
  const { t, tFirst } = useTexts();
  const { ownerLabel, ownerType, revision, assigned, reserved, unallocated } = plan;
  const ownerKind = tFirst([`reziz.object.${ownerType}`]) ?? ownerType;
  const list = (numbers: readonly number[]) => numbers.join(', ') || '—';
  return (
    <div>
      <p>
        <b>{cleanLabel(ownerLabel, ownerKind)}</b> · {ownerKind} ·{' '}
        {t('reserveAllocation.revision', { number: revision })}
      </p>
      <p>
        {t('reserveAllocation.assignedModules', { count: assigned.length })}: {list(assigned)}
      </p>
      <p>
        {t('reserveAllocation.reservedModules', { count: reserved.length })}: {list(reserved)}
      </p>
      {unallocated.length > 0 && (
        <p>
          {t('reserveAllocation.unallocatedModules')}: {list(unallocated)}
        </p>
      )}
    </div>
  );
}
