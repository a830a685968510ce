import { useCallback, useMemo } from 'react';
import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CheckCell } from '../CheckCell.tsx';
import { namePlanningCable } from '../namePlanningCable.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import type { MuffeChoices, MuffePlanDraft } from './muffePlanDraft.ts';
import { listRemainingTubes } from './muffePlanState.ts';

interface Props {
  readonly muffeId: string;
  readonly workspace: MuffeWorkspace;
  readonly tubes: TubeIndex;
  readonly draft: MuffePlanDraft;
  readonly onChange: (choose: (choices: MuffeChoices) => Partial<MuffeChoices>) => void;
  readonly onDone: () => void;
}

/** Which of the remaining tubes stay in reserve at this closure. */
export function MuffeReserves({ muffeId, workspace, tubes, draft, onChange, onDone }: Props) {
  const { t } = useTexts();
  const { mapping, reserves } = draft;
  const remaining = useMemo(
    () => listRemainingTubes(workspace, { mapping, reserves: [] }, tubes),
    [workspace, mapping, tubes],
  );
  const byCable = useMemo(() => groupBy(remaining, ({ connectionId }) => connectionId), [remaining]);
  const chosen = new Set(reserves);
  const toggle = useCallback(
    (id: string, isChecked: boolean) =>
      onChange(({ reserves: before }) => ({
        reserves: isChecked ? [...before, id] : before.filter((other) => other !== id),
      })),
    [onChange],
  );

  return (
    <section className="panel stack" aria-labelledby="muffe-reserves">
      <h3 id="muffe-reserves">{t('planningFlow.reserveAction')}</h3>
      <p className="soft">{t('planningFlow.reserveHint')}</p>
      <button type="button" onClick={() => onChange(() => ({ reserves: remaining.map(({ id }) => id) }))}>
        {t('planningFlow.selectAllRemaining')}
      </button>
      {workspace.cables.map((cable) => {
        const cells = byCable.get(cable.id);
        return (
          cells && (
            <fieldset key={cable.id}>
              <legend>
                <CableColorDot color={cable.cableColor} />
                {namePlanningCable(cable, muffeId)}
              </legend>
              <div className="check-cells">
                {cells.map(({ id, number }) => (
                  <CheckCell
                    key={id}
                    id={id}
                    name={`Bd / HK-Bd ${number}`}
                    isChecked={chosen.has(id)}
                    onToggle={toggle}
                  />
                ))}
              </div>
            </fieldset>
          )
        );
      })}
      <button type="button" className="primary" onClick={onDone}>
        {t('planningFlow.applyChoice')}
      </button>
    </section>
  );
}
