import { useMemo } from 'react';
import { Link } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import type { MuffeWorkspace, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import type { MuffeSplicePlan } from '../../core/contracts/splicePlans.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { addPairs } from '../../splice-plans/addPairs.ts';
import { rangeError } from '../../splice-plans/parseGroupRange.ts';
import { type RangePreview, RangeTool } from '../../splice-plans/ranges/RangeTool.tsx';
import { useRangeInput } from '../../splice-plans/ranges/useRangeInput.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import { PlanningCableSelect } from '../PlanningCableSelect.tsx';
import { isOpen, listTubes, type PlannedTube } from './listTubes.ts';
import { TubeChoice } from './TubeChoice.tsx';
import { useDraftWrite } from './useDraftWrite.ts';

interface Props {
  readonly muffeId: string;
  readonly workspace: MuffeWorkspace;
  readonly plan: MuffeSplicePlan;
}

/** The trunk tube that is spliced to a tube of the cabinet's cable. The ids are empty until selected. */
interface Source {
  readonly trunkId: string;
  readonly tubeId: string;
}

interface Choice {
  readonly kvzId: string;
  readonly cableId: string;
  /** The selected trunk tubes, by the id of the tube in the cabinet's cable. */
  readonly sources: ReadonlyMap<string, Source>;
}

const nothing: Choice = { kvzId: '', cableId: '', sources: new Map() };
const noSource: Source = { trunkId: '', tubeId: '' };
const MOST_PAIRS = 100;

/** Splices the tubes that a cabinet uses to tubes of trunk cables. */
export function SimpleMuffePairs({ muffeId, workspace, plan }: Props) {
  const { t } = useTexts();
  const {
    input: choice,
    setInput: setChoice,
    forgetSent,
  } = useRangeInput(`simple-pairs:${plan.id}`, nothing, ['sources']);
  const { kvzId, cableId, sources } = choice;
  const { cables } = workspace;
  const feeders = cables.filter((cable) => kvzId !== '' && cable.kvzId === kvzId);
  const feeder = feeders.find(({ id }) => id === cableId);
  const trunks = cables.filter((cable) => cable.kvzId === null);
  const lastTrunkId = [...sources.values()].at(-1)?.trunkId;
  const firstSource = {
    trunkId: lastTrunkId ?? (trunks.length === 1 ? trunks[0]?.id : '') ?? '',
    tubeId: '',
  };
  const tubesByCable = useMemo(() => listTubes(workspace), [workspace]);
  const tubes = tubesByCable.get(cableId) ?? [];
  const canChoose = (tube: PlannedTube) => feeder?.kvzPlanConfigured === true && isOpen(tube);
  // Another user may have used a selected tube in the meantime.
  const chosen = tubes.filter((tube) => canChoose(tube) && sources.has(tube.id));
  const usedTrunks = new Set(chosen.flatMap(({ id }) => sources.get(id)?.trunkId ?? []));
  const write = useDraftWrite(plan, [
    ...[...usedTrunks].map((connectionId) => ({ connectionId, role: 'INCOMING' }) as const),
    { connectionId: cableId, role: 'OUTGOING' },
  ]);

  function choose(tubeId: string, source: Source | undefined) {
    setChoice((current) => {
      const next = new Map(current.sources);
      if (source) next.set(tubeId, source);
      else next.delete(tubeId);
      return { ...current, sources: next };
    });
  }

  function check(): RangePreview {
    const pairs = chosen.flatMap((tube) => {
      const { trunkId, tubeId } = sources.get(tube.id) ?? noSource;
      const source = tubesByCable.get(trunkId)?.find(({ id }) => id === tubeId);
      return source && isOpen(source) ? [{ source, tube }] : [];
    });
    if (pairs.length === 0 || pairs.length < chosen.length) throw new ApiError(400, 'INVALID_TUBE_MAPPING');
    if (pairs.length > MOST_PAIRS) throw rangeError('BATCH_LIMIT');
    return {
      lines: pairs.map(({ source, tube }) => {
        const trunk = cables.find(({ id }) => id === source.connectionId);
        const [to, from] = [
          nameTube(tube.number, feeder, 'target'),
          nameTube(source.number, trunk, 'source'),
        ];
        return `${to} → ${namePlanningCable(trunk, muffeId, cables)} → ${from}`;
      }),
      write: (version) =>
        addPairs(plan.projectId, plan.id, {
          version,
          deriveDependencies: true,
          pairs: pairs.map(({ source, tube }) => ({
            sourceTubeId: source.id,
            targetTubeId: tube.id,
            note: null,
          })),
        }),
    };
  }

  return (
    <section className="panel">
      <h3>{t('simplePlanning.add.kvz')}</h3>
      <RangeTool
        name={`simple-muffe-${plan.id}`}
        input={choice}
        isEdited={chosen.length > 0}
        version={plan.version}
        check={check}
        write={write}
        saveLabel={t('simplePlanning.saveDraft')}
        forgetSent={forgetSent}
      >
        <RemoteObjectPicker
          projectId={plan.projectId}
          kind="Kvz"
          title={t('simplePlanning.choose.kvz')}
          value={kvzId}
          onChange={(id) => setChoice({ ...nothing, kvzId: id ?? '' })}
        />
        <PlanningCableSelect
          cables={feeders}
          hereId={muffeId}
          value={cableId}
          onChange={(id) => setChoice({ ...nothing, kvzId, cableId: id })}
        />
        {kvzId !== '' && feeders.length === 0 && (
          <p className="work-warning">{t('simplePlanning.physicalRequired')}</p>
        )}
        {feeder && !feeder.kvzPlanConfigured && (
          <Link className="button" to={`/projects/${plan.projectId}/splice-planning/kvz/${kvzId}`}>
            {t('simplePlanning.configureKvz')}
          </Link>
        )}
        <TubeChoice
          cable={feeder}
          tubes={tubes}
          chosen={chosen}
          canChoose={canChoose}
          onToggle={(id, isChosen) => choose(id, isChosen ? firstSource : undefined)}
        />
        {chosen.map(({ id, number }) => {
          const source = sources.get(id) ?? noSource;
          const isTaken = (tubeId: string) =>
            [...sources].some(([other, taken]) => other !== id && taken.tubeId === tubeId);
          return (
            <fieldset key={id} className="fields">
              <legend>{nameTube(number, feeder, 'target')}</legend>
              <PlanningCableSelect
                label="simplePlanning.trunk"
                cables={trunks}
                hereId={muffeId}
                value={source.trunkId}
                onChange={(trunkId) => choose(id, { trunkId, tubeId: '' })}
              />
              <TubeSelect
                trunk={trunks.find((trunk) => trunk.id === source.trunkId)}
                tubes={tubesByCable.get(source.trunkId)?.filter((tube) => isOpen(tube) && !isTaken(tube.id))}
                value={source.tubeId}
                onChange={(tubeId) => choose(id, { ...source, tubeId })}
              />
            </fieldset>
          );
        })}
      </RangeTool>
    </section>
  );
}

interface TubeSelectProps {
  readonly trunk: PlanningCable | undefined;
  readonly tubes: readonly PlannedTube[] | undefined;
  readonly value: string;
  readonly onChange: (tubeId: string) => void;
}

function TubeSelect({ trunk, tubes = [], value, onChange }: TubeSelectProps) {
  const { t } = useTexts();
  return (
    <label>
      {t('simplePlanning.assignHk')}
      <select required value={value} onChange={({ target }) => onChange(target.value)}>
        <option value="">{t('topology.choose')}</option>
        {tubes.map((tube) => (
          <option key={tube.id} value={tube.id}>
            {nameTube(tube.number, trunk, 'source')}
          </option>
        ))}
      </select>
    </label>
  );
}
