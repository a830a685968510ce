import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CheckCell } from '../CheckCell.tsx';
import type { PlannedTube } from './listTubes.ts';

interface Props {
  /** Undefined until a cable is selected. `tubes` is then empty. */
  readonly cable: PlanningCable | undefined;
  readonly tubes: readonly PlannedTube[];
  readonly chosen: readonly PlannedTube[];
  readonly canChoose: (tube: PlannedTube) => boolean;
  readonly onToggle: (tubeId: string, isChosen: boolean) => void;
}

/** Selects tubes of a cable. Shows the state of a tube only if it isn't free. */
export function TubeChoice({ cable, tubes, chosen, canChoose, onToggle }: Props) {
  const { t } = useTexts();
  const describe = ({ use, isKept }: PlannedTube) => {
    if (use !== 'UNASSIGNED') return t(`manualPlanning.states.${use}`);
    return isKept ? t('popCheckbox.cabinetReserve') : undefined;
  };
  if (tubes.length === 0) return null;
  return (
    <div className="check-cells">
      {tubes.map((tube) => (
        <CheckCell
          key={tube.id}
          id={tube.id}
          name={nameTube(tube.number, cable)}
          state={describe(tube)}
          isChecked={chosen.includes(tube)}
          isDisabled={!canChoose(tube)}
          onToggle={onToggle}
        />
      ))}
    </div>
  );
}
