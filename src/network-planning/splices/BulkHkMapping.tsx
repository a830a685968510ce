import { useMemo } from 'react';
import type { MuffeWorkspace, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import type { PlanDraft } from '../../editing/planDrafts.ts';
import { useDraftState } from '../../editing/useDraftState.ts';
import { useMarkDraftDirty } from '../../editing/useMarkDraftDirty.ts';
import type { Light } from '../../splice-plans/light/followLight.ts';
import { PlanningCableSelect } from '../PlanningCableSelect.tsx';
import { HkChoice } from './HkChoice.tsx';
import { HkProposal } from './HkProposal.tsx';
import { listFreeBundles, listTrunkTubes, type Proposal } from './hkMapping.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import { MappedBundles } from './MappedBundles.tsx';
import { findUsualTrunk, type MuffeMapping, type TrunkChoice } from './muffeMapping.ts';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  /** The cable that leads on to a cabinet or another closure. */
  readonly feeder: PlanningCable;
  readonly workspace: Pick<MuffeWorkspace, 'cables' | 'assignments'>;
  /** The cables whose tubes it can take. */
  readonly trunks: readonly PlanningCable[];
  readonly light: Light;
  readonly tubes: TubeIndex;
  /** Ids of the tubes in reserve, in the plan and in what isn't saved yet. */
  readonly reserved: ReadonlySet<string>;
  readonly mapping: MuffeMapping;
  readonly onChange: (mapping: MuffeMapping) => void;
}

/** Which tubes of which trunk are to be paired next. */
export interface HkDraft extends PlanDraft {
  /** The trunk's id; empty for none. */
  readonly cable: string;
  /** Ids of the ticked tubes, of all trunks. */
  readonly selected: ReadonlySet<string>;
  readonly proposal: Proposal | undefined;
}

/** Pairs several tubes of a trunk cable with free tubes of the feeder at once. */
export function BulkHkMapping(props: Props) {
  const { projectId, muffeId, feeder, workspace, trunks, light, tubes, reserved, mapping, onChange } = props;
  const arriving = trunks.filter(({ id }) => !light.onward.has(id));
  const key = `muffe-batch:${projectId}${muffeId}${feeder.id}`;
  const [draft, setDraft] = useDraftState<HkDraft>(key, () => ({
    ownerId: muffeId,
    cable: findUsualTrunk(trunks, workspace, mapping) || findUsualTrunk(arriving, workspace, mapping),
    selected: new Set(),
    proposal: undefined,
  }));
  // Nobody can untick a tube whose cable is gone.
  useMarkDraftDirty(
    key,
    [...draft.selected].some((id) => tubes.byId.has(id)),
  );
  const trunk = trunks.find(({ id }) => id === draft.cable);
  const trunkTubes = useMemo(
    () => (trunk ? listTrunkTubes(trunk, { workspace, tubes, reserved, mapping }) : []),
    [trunk, workspace, tubes, reserved, mapping],
  );
  const bundles = useMemo(
    () => listFreeBundles(feeder, { workspace, tubes, reserved, mapping }),
    [feeder, workspace, tubes, reserved, mapping],
  );

  const heading = useFocusOnChange<HTMLHeadingElement>(draft.proposal ? 'proposal' : 'choice');

  // Nothing waits for a tube any more: what comes next is to save.
  const isComplete = bundles.length === 0 && draft.selected.size === 0;

  function takeOver(proposal: Proposal) {
    const pairs = [...proposal].flatMap(([trunkTubeId, bundleId]): [string, TrunkChoice][] => {
      const tube = tubes.byId.get(trunkTubeId);
      return tube ? [[bundleId, { cable: tube.connectionId, group: String(tube.number) }]] : [];
    });
    onChange({ ...mapping, ...Object.fromEntries(pairs) });
    setDraft((current) => ({
      ...current,
      selected: new Set([...current.selected].filter((id) => !proposal.has(id))),
      proposal: undefined,
    }));
  }

  return (
    <>
      {trunk && draft.proposal ? (
        <HkProposal
          heading={heading}
          proposal={draft.proposal}
          trunk={trunk}
          feeder={feeder}
          trunkTubes={trunkTubes}
          bundles={bundles}
          tubes={tubes}
          onChange={(proposal) => setDraft((current) => ({ ...current, proposal }))}
          onConfirm={takeOver}
        />
      ) : isComplete ? null : (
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
              bundles={bundles}
              selected={draft.selected}
              onChange={setDraft}
            />
          )}
        </>
      )}
      <MappedBundles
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
