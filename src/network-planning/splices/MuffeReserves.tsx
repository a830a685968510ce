import { useCallback, useMemo } from 'react';
import { groupBy } from '../../core/display/groupBy.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CheckCell } from '../CheckCell.tsx';
import { namePlanningCable } from '../namePlanningCable.ts';
import { listRemainingTubes } from './muffePlanState.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';

/** Selects which of the remaining tubes stay in reserve at this closure. */
export function MuffeReserves({ muffeId, workspace, tubes, planning, onAsk }: MuffePlanningProps) {
  const { t } = useTexts();
  const { draft, change } = planning;
  const { mapping } = draft;
  const remaining = useMemo(
    () => listRemainingTubes(workspace, { mapping }, tubes),
    [workspace, mapping, tubes],
  );
  const byCable = useMemo(() => groupBy(remaining, ({ connectionId }) => connectionId), [remaining]);
  const chosen = new Set(draft.reserves);
  const toggle = useCallback(
    (id: string, isChecked: boolean) =>
      change(({ reserves }) => ({
        reserves: isChecked ? [...reserves, id] : reserves.filter((other) => other !== id),
      })),
    [change],
  );

  return (
    <section className="panel muffe-reserves" aria-labelledby="muffe-reserves">
      <h3 id="muffe-reserves">{t('planningFlow.reserveAction')}</h3>
      <p className="soft">{t('planningFlow.reserveHint')}</p>
      <button type="button" onClick={() => change(() => ({ reserves: remaining.map(({ id }) => id) }))}>
        {t('planningFlow.selectAllRemaining')}
      </button>
      {workspace.cables.map((cable) => {
        const cells = byCable.get(cable.id);
        return (
          cells && (
            <fieldset key={cable.id}>
              <legend>
                <ColoredName mark={<CableColorDot color={cable.cableColor} />}>
                  {namePlanningCable(cable, muffeId, workspace.cables)}
                </ColoredName>
              </legend>
              <div className="check-cells">
                {cells.map(({ id, number }) => (
                  <CheckCell
                    key={id}
                    id={id}
                    name={nameTube(number, cable)}
                    isChecked={chosen.has(id)}
                    onToggle={toggle}
                  />
                ))}
              </div>
            </fieldset>
          )
        );
      })}
      <div className="actions">
        <button type="button" className="primary" onClick={() => onAsk(undefined)}>
          {t('planningFlow.applyChoice')}
        </button>
      </div>
    </section>
  );
}
