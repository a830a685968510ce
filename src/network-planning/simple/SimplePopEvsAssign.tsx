import { useMemo } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  type AutoAssignInput,
  AutoAssignPreview,
  type AutoAssignSaveInput,
  type PopWorkspace,
} from '../../core/contracts/networkPlanning.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import type { PopSplicePlan } from '../../core/contracts/splicePlans.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { ensurePlanCable } from '../../splice-plans/ensurePlanCable.ts';
import { planKinds, planQuery } from '../../splice-plans/planKinds.ts';
import { popSplicesQuery } from '../../splice-plans/planSplices.ts';
import { type RangePreview, RangeTool } from '../../splice-plans/ranges/RangeTool.tsx';
import { useRangeInput } from '../../splice-plans/ranges/useRangeInput.ts';
import { searchPlanPart } from '../../splice-plans/searchPlan.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningCableSelect } from '../PlanningCableSelect.tsx';
import { CablePlanningPath } from './CablePlanningPath.tsx';
import { describeDraft, keepRole } from './draftCables.ts';
import { EvsPlaceFields, type TypedPlace } from './EvsPlaceFields.tsx';
import { isOpen, listTubes } from './listTubes.ts';
import { TubeChoice } from './TubeChoice.tsx';

interface Props {
  readonly popId: string;
  readonly workspace: PopWorkspace;
  readonly plan: PopSplicePlan;
}

interface Choice {
  readonly cableId: string;
  /** Positions by tube id, in the order of selection. Undefined for a tube whose position the server chooses. */
  readonly places: ReadonlyMap<string, TypedPlace | undefined>;
}

const nothing: Choice = { cableId: '', places: new Map() };

/** Has the server place tubes of a trunk cable on splice units. Keeps positions chosen by hand. */
export function SimplePopEvsAssign({ popId, workspace, plan }: Props) {
  const { t } = useTexts();
  const {
    input: choice,
    setInput: setChoice,
    forgetSent,
  } = useRangeInput(`auto-assign:${plan.id}`, nothing, ['places']);
  const { cableId, places } = choice;
  const cable = workspace.cables.find(({ id }) => id === cableId);
  const tubesByCable = useMemo(() => listTubes(workspace), [workspace]);
  const tubes = tubesByCable.get(cableId) ?? [];
  // Another user may have used a selected tube in the meantime.
  const chosen = [...places.keys()].flatMap(
    (id) => tubes.find((tube) => tube.id === id && isOpen(tube)) ?? [],
  );
  const preview = useServerWrite('preview');
  const write = useFibreWrite();

  function change(apply: (places: Map<string, TypedPlace | undefined>) => void) {
    setChoice((current) => {
      const next = new Map(current.places);
      apply(next);
      return { ...current, places: next };
    });
  }

  async function check(): Promise<RangePreview> {
    const draft = describeDraft(plan);
    const planPath = planKinds.Pop.planPath(plan.projectId, plan.id);
    const path = joinPaths(planPath, apiPath`/auto-assign`);
    const version = cable
      ? await ensurePlanCable({ ...draft, ...keepRole(plan.cables, cable) }, write.mutateAsync)
      : plan.version;
    const input: AutoAssignInput = {
      version,
      choices: chosen.map(({ id: sourceTubeId }) => {
        const place = places.get(sourceTubeId);
        return place ? { sourceTubeId, ...place, evsNumber: Number(place.evsNumber) } : { sourceTubeId };
      }),
    };
    const answer = await preview.mutateAsync(
      serverWrite<AutoAssignInput>('POST', joinPaths(path, apiPath`/preview`), input, 'repeatable', {
        versionOf: planPath,
      }),
    );
    const { items, token } = readAnswer(AutoAssignPreview, answer);
    const requestId = crypto.randomUUID();
    const search = searchPlanPart(
      planQuery(planKinds.Pop, plan.projectId, plan.id),
      searchAnswer(popSplicesQuery(plan.projectId, plan.id), (splices) => {
        const splicedIds = splices.map(({ sourceTubeId }) => sourceTubeId);
        return input.choices.every(({ sourceTubeId }) => splicedIds.includes(sourceTubeId));
      }),
    );
    return {
      version,
      lines: items.map(({ group, evsNumber, evsId, cassetteNumber, code }) =>
        [
          `${nameTube(group, cable, 'source')} → EVS ${evsNumber}`,
          `${t('pop.cassette')} ${cassetteNumber}`,
          code,
          code === 'A' ? '1–12' : '13–24',
          !evsId && t('simplePlanning.newEvs'),
        ]
          .filter(Boolean)
          .join(' · '),
      ),
      write: () =>
        serverWrite<AutoAssignSaveInput>(
          'POST',
          joinPaths(path, apiPath`/save`),
          { ...input, token, requestId },
          search,
          { versionOf: planPath },
        ),
    };
  }

  return (
    <section className="panel">
      <h3>{t('simplePlanning.evsAssign')}</h3>
      <p className="soft">{t('simplePlanning.popHint')}</p>
      <RangeTool
        name={`simple-pop-${plan.id}`}
        input={choice}
        isEdited={chosen.length > 0}
        version={plan.version}
        check={check}
        write={write}
        checkLabel={t('simplePlanning.evsAssign')}
        saveLabel={t('simplePlanning.saveDraft')}
        forgetSent={forgetSent}
      >
        <PlanningCableSelect
          cables={workspace.cables}
          hereId={popId}
          value={cableId}
          onChange={(id) => setChoice({ ...nothing, cableId: id })}
        />
        <TubeChoice
          cable={cable}
          tubes={tubes}
          chosen={chosen}
          canChoose={isOpen}
          onToggle={(id, isChosen) =>
            change((next) => (isChosen ? next.set(id, undefined) : next.delete(id)))
          }
        />
        {chosen.map(({ id, number }) => (
          <EvsPlaceFields
            key={id}
            tubeName={nameTube(number, cable, 'source')}
            place={places.get(id)}
            onChange={(place) => change((next) => next.set(id, place))}
          />
        ))}
        {cable && <CablePlanningPath projectId={plan.projectId} cableId={cable.id} />}
      </RangeTool>
    </section>
  );
}
