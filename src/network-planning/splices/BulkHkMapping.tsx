import { startTransition, useEffect, useMemo } from 'react';
import type { MuffeWorkspace, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { nextPaint } from '../../core/platform/nextPaint.ts';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useMarkDraftDirty } from '../../editing/forms/useMarkDraftDirty.ts';
import type { PlanDraft } from '../../editing/writing/planDrafts.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningCableSelect } from '../PlanningCableSelect.tsx';
import { HkChoice } from './HkChoice.tsx';
import { HkProposal } from './HkProposal.tsx';
import { listOpenFeederTubes, listSides, listTrunkTubes, type Proposal } from './hkMapping.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { MappedFeederTubes } from './MappedFeederTubes.tsx';
import { findUsualTrunk, type MuffeMapping, type TrunkChoice } from './muffeMapping.ts';
import { hasTicks, hkDraftKey } from './useWaitingFeeders.ts';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  /** The cable that leads from the closure to a cabinet or another closure. */
  readonly feeder: PlanningCable;
  readonly workspace: Pick<MuffeWorkspace, 'cables' | 'assignments'>;
  /** The cables whose tubes can be spliced to the feeder. */
  readonly trunks: readonly PlanningCable[];
  readonly tubes: TubeIndex;
  /** Ids of the tubes in reserve, both saved and unsaved. */
  readonly reserved: ReadonlySet<string>;
  readonly mapping: MuffeMapping;
  readonly onChange: (mapping: MuffeMapping) => void;
  /** Called after the first tube has been selected, and after the last one has been deselected. */
  readonly onTicked: () => void;
}

/** The tubes of trunk cables that the user has selected for the next pairs. */
export interface HkDraft extends PlanDraft {
  /** Id of the trunk cable that is shown. Empty if none is. */
  readonly cable: string;
  /** Ids of the selected tubes of all trunk cables. */
  readonly selected: ReadonlySet<string>;
  /** Whether the feeder's tubes in reserve can be paired, too. */
  readonly takesReserve: boolean;
  readonly proposal: Proposal | undefined;
}

/** Pairs several tubes of a trunk cable with free tubes of the feeder in one step. */
export function BulkHkMapping(props: Props) {
  const { projectId, muffeId, feeder, workspace, tubes, reserved, mapping, onChange, onTicked } = props;
  const { t } = useTexts();
  const sides = useMemo(() => listSides({ workspace, tubes, mapping }), [workspace, tubes, mapping]);
  const trunks = props.trunks.filter(({ id }) => !sides.targets.has(id));
  const key = hkDraftKey(projectId, muffeId, feeder.id);
  const [draft, setDraft] = useDraftState<HkDraft>(key, () => ({
    ownerId: muffeId,
    cable: findUsualTrunk(trunks, workspace, mapping),
    selected: new Set(),
    takesReserve: false,
    proposal: undefined,
  }));
  const { takesReserve } = draft;
  const isTicked = hasTicks(draft, tubes);
  useMarkDraftDirty(key, isTicked);
  // Waits until the checkbox has been painted, since `onTicked` rerenders the whole plan.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever `isTicked` changes
  useEffect(() => {
    void nextPaint().then(() => startTransition(onTicked));
  }, [isTicked]);
  const trunk = trunks.find(({ id }) => id === draft.cable);
  const trunkTubes = useMemo(
    () => (trunk ? listTrunkTubes(trunk, { workspace, tubes, reserved, mapping }) : []),
    [trunk, workspace, tubes, reserved, mapping],
  );
  const { free, inReserve } = useMemo(
    () => listOpenFeederTubes(feeder, { workspace, tubes, reserved, mapping }),
    [feeder, workspace, tubes, reserved, mapping],
  );
  const feederTubes = takesReserve ? [...free, ...inReserve] : free;
  // Opening the reserve is a new step only if no free tubes are left. Otherwise the user is still selecting, and
  // the focus must not move to the heading.
  const opensReserve = takesReserve && free.length === 0;
  const step = draft.proposal ? 'proposal' : opensReserve ? 'reserve' : 'choice';
  const heading = useFocusOnChange<HTMLHeadingElement>(step);

  // Whether the feeder already serves as a trunk cable here: no cable can be both.
  const isTrunk = sides.sources.has(feeder.id);
  useEffect(() => {
    // Tubes that were selected for the feeder before can't be assigned to it any more.
    if (isTrunk && isTicked)
      setDraft((current) => ({ ...current, selected: new Set(), proposal: undefined }));
  }, [isTrunk, isTicked, setDraft]);
  // Whether nothing is left to select for the feeder. The next step is to save.
  const isComplete = isTrunk || (free.length === 0 && draft.selected.size === 0 && !takesReserve);

  function takeOver(proposal: Proposal) {
    const pairs = [...proposal].flatMap(([trunkTubeId, feederTubeId]): [string, TrunkChoice][] => {
      const tube = tubes.byId.get(trunkTubeId);
      const freed = [trunkTubeId, feederTubeId].filter((id) => reserved.has(id));
      return tube ? [[feederTubeId, { cable: tube.connectionId, group: String(tube.number), freed }]] : [];
    });
    onChange({ ...mapping, ...Object.fromEntries(pairs) });
    setDraft((current) => ({
      ...current,
      selected: new Set([...current.selected].filter((id) => !proposal.has(id))),
      takesReserve: false,
      proposal: undefined,
    }));
  }

  return (
    <>
      {isTrunk && <p role="status">{t('planningFlow.isTrunk')}</p>}
      {trunk && draft.proposal && !isTrunk ? (
        <HkProposal
          heading={heading}
          proposal={draft.proposal}
          trunk={trunk}
          feeder={feeder}
          trunkTubes={trunkTubes}
          feederTubes={feederTubes}
          reserved={reserved}
          tubes={tubes}
          onChange={(proposal) => setDraft((current) => ({ ...current, proposal }))}
          onConfirm={takeOver}
        />
      ) : isComplete ? (
        inReserve.length > 0 &&
        !isTrunk && (
          <button
            type="button"
            // A cabinet needs all the tubes that it uses, so splicing the reserved ones is the main action.
            className={feeder.kvzId ? 'primary' : undefined}
            onClick={() => setDraft((current) => ({ ...current, takesReserve: true }))}
          >
            {t('planningFlow.takeFromReserve', { count: inReserve.length })}
          </button>
        )
      ) : (
        <>
          <PlanningCableSelect
            label="simplePlanning.trunk"
            cables={trunks}
            known={workspace.cables}
            hereId={muffeId}
            value={trunk?.id ?? ''}
            onChange={(cable) => setDraft((current) => ({ ...current, cable, proposal: undefined }))}
          />
          {trunk && (
            <HkChoice
              heading={heading}
              muffeId={muffeId}
              trunk={trunk}
              cables={workspace.cables}
              trunkTubes={trunkTubes}
              feederTubes={feederTubes}
              spareCount={takesReserve ? 0 : inReserve.length}
              selected={draft.selected}
              onChange={setDraft}
            />
          )}
        </>
      )}
      <MappedFeederTubes
        heading={isComplete ? heading : undefined}
        muffeId={muffeId}
        feeder={feeder}
        workspace={workspace}
        tubes={tubes}
        reserved={reserved}
        mapping={mapping}
        onChange={onChange}
      />
    </>
  );
}
