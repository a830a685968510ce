import type { PopSplicePlan } from '../../core/contracts/splicePlans.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { CableLabel } from '../../editing/cables/CableLabel.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PopLocalReserves } from '../draft/PopLocalReserves.tsx';
import { usePlanCableNames } from '../usePlanCableNames.ts';

interface Props {
  readonly projectId: string;
  readonly plan: PopSplicePlan;
}

/** The cables of a POP's plan with their progress and their reserves. */
export function PopCables({ projectId, plan }: Props) {
  const { t } = useTexts();
  const { nameBesideEnds } = usePlanCableNames();
  return (
    <CollapsibleSection title={`${t('pop.tabs.cables')} · ${plan.cables.length}`} onDemand>
      <ul className="rows">
        {plan.cables.map(({ connectionId, cable, completed, ...counts }) => (
          <li key={connectionId}>
            <div className="grow">
              <CableLabel cable={cable} name={nameBesideEnds(cable)} />
              <p className="soft">
                {completed}/{counts.assigned} · {t('reziz.allocationCounts', counts)}
              </p>
              {counts.reserved > 0 && (
                <PopLocalReserves projectId={projectId} plan={plan} connectionId={connectionId} readOnly />
              )}
            </div>
          </li>
        ))}
      </ul>
    </CollapsibleSection>
  );
}
