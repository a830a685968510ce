import type { PopDetail } from '../../core/contracts/pops.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { PlanState } from '../../editing/PlanState.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** The splicing progress of a POP, in total and for each cable. */
export function PopSpliceProgress({ pop }: { readonly pop: PopDetail }) {
  const { t } = useTexts();
  const { completed, required, missingCables, cables } = pop;
  const atPop = useCablesAt(pop.projectId, { type: 'POP', id: pop.id });
  return (
    <CollapsibleSection
      open={missingCables > 0}
      title={`${t('reziz.splicingProgress')} · ${completed}/${required}`}
    >
      <PlanState plan={pop} />
      <p className="soft">{t('pop.independentHint')}</p>
      {missingCables > 0 && (
        <p className="work-warning">{t('pop.missingCables', { count: missingCables })}</p>
      )}
      <ul className="rows">
        {cables.map(({ connectionId, cable, assigned, completed: done, reserved }) => (
          <li key={connectionId}>
            <span className="grow">{nameCable(cable, atPop)}</span>
            <span className="soft">
              {done}/{assigned} · {t('reziz.allocations.RESERVE')}: {reserved}
            </span>
          </li>
        ))}
      </ul>
    </CollapsibleSection>
  );
}
