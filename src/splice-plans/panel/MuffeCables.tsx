import type { MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { CableLabel } from '../../editing/cables/CableLabel.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';

/** The cables of a closure's plan, and how many tubes of each are spliced, in reserve or unused. */
export function MuffeCables({ plan: { muffeId, cables } }: { readonly plan: MuffeSplicePlan }) {
  const { t } = useTexts();
  const { nameBesideEnds } = usePlanCableNames();
  return (
    <CollapsibleSection title={`${t('reziz.planCables')} · ${cables.length}`}>
      <ul className="rows">
        {cables.map(({ connectionId, role, cable, ...counts }) => (
          <li key={connectionId}>
            <div className="grow">
              <CableLabel cable={cable} objectId={muffeId} name={nameBesideEnds(cable)} />
              <p className="soft">
                {t(`reziz.roles.${role}`)} · {t('reziz.allocationCounts', counts)}
              </p>
            </div>
          </li>
        ))}
      </ul>
    </CollapsibleSection>
  );
}
