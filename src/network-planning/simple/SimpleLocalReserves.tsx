import { useMemo, useRef } from 'react';
import type { MuffeWorkspace, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import type { SplicePlan } from '../../splice-plans/panel/planParts.ts';
import { reserveTubes } from '../../splice-plans/reserveTubes.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningCableSelect } from '../PlanningCableSelect.tsx';
import { describeDraft, keepRole } from './draftCables.ts';
import { listTubes } from './listTubes.ts';
import { TubeChoice } from './TubeChoice.tsx';
import { useDraftWrite } from './useDraftWrite.ts';

interface Props {
  /** Id of the closure or POP. */
  readonly ownerId: string;
  readonly workspace: MuffeWorkspace | PopWorkspace;
  readonly plan: SplicePlan;
}

interface Choice {
  readonly cableId: string;
  readonly tubeIds: readonly string[];
  readonly isConfirmed: boolean;
}

const nothing: Choice = { cableId: '', tubeIds: [], isConfirmed: false };

/** Puts tubes of a cable in reserve, in this plan only. */
export function SimpleLocalReserves({ ownerId, workspace, plan }: Props) {
  const { t } = useTexts();
  const form = useRef<HTMLFormElement>(null);
  const tubesByCable = useMemo(() => listTubes(workspace), [workspace]);
  // Another user may have used a selected tube in the meantime.
  const listChosen = ({ cableId, tubeIds }: Choice) =>
    (tubesByCable.get(cableId) ?? []).filter(({ id, use }) => use === 'UNASSIGNED' && tubeIds.includes(id));
  const [choice, setChoice, forgetSent] = useKeptInput(
    `simple-reserve:${plan.id}`,
    () => nothing,
    (kept) => listChosen(kept).length > 0,
  );
  const { cableId, isConfirmed } = choice;
  const cable = workspace.cables.find(({ id }) => id === cableId);
  const tubes = tubesByCable.get(cableId) ?? [];
  const chosen = listChosen(choice);
  const write = useDraftWrite(plan, cable ? [keepRole(plan.cables, cable)] : []);
  useReturningFocus(form, write.isPending);

  const obstacle =
    chosen.length === 0 ? 'planning.chooseFirst' : isConfirmed ? undefined : 'planning.confirmFirst';

  const toggle = (id: string, isChosen: boolean) =>
    setChoice((current) => {
      const others = current.tubeIds.filter((tubeId) => tubeId !== id);
      return { ...current, tubeIds: isChosen ? [...others, id] : others };
    });

  function save() {
    const { projectId, planId, planKind: kind, version } = describeDraft(plan);
    const chosenIds = chosen.map(({ id }) => id);
    write.mutate(reserveTubes({ kind, projectId, planId, connectionId: cableId }, version, chosenIds), {
      onStored: forgetSent,
    });
  }

  return (
    <CollapsibleSection title={t('simplePlanning.localReserve')}>
      <form
        ref={form}
        className="stack"
        inert={write.isPending}
        onSubmit={(event) => {
          event.preventDefault();
          save();
        }}
      >
        <p className="soft">{t('simplePlanning.reserveHint')}</p>
        <div className="fields">
          <PlanningCableSelect
            cables={workspace.cables}
            hereId={ownerId}
            value={cableId}
            onChange={(id) => setChoice({ ...nothing, cableId: id })}
          />
          <TubeChoice
            cable={cable}
            tubes={tubes}
            chosen={chosen}
            canChoose={({ use }) => use === 'UNASSIGNED'}
            onToggle={toggle}
          />
        </div>
        <label>
          <input
            type="checkbox"
            checked={isConfirmed}
            onChange={({ target }) => setChoice((current) => ({ ...current, isConfirmed: target.checked }))}
          />
          {t('simplePlanning.confirmLocalReserve')}
        </label>
        {write.isPending && <SavingNote />}
        <ErrorAlert error={write.error} />
        <div className="actions">
          <GatedButton type="submit" disabledReason={obstacle && t(obstacle)}>
            {t('simplePlanning.saveDraft')}
          </GatedButton>
        </div>
      </form>
    </CollapsibleSection>
  );
}
