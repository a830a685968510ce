import { useMemo, useRef, useState } from 'react';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { useLight } from '../../splice-plans/light/useLight.ts';
import { indexTubes } from './indexWorkspace.ts';
import { MuffeFeeder } from './MuffeFeeder.tsx';
import { MuffeFeederList } from './MuffeFeederList.tsx';
import { MuffeQuestionPanel } from './MuffeQuestionPanel.tsx';
import { MuffeSavePanel } from './MuffeSavePanel.tsx';
import { listPairs } from './muffePlanState.ts';
import type { MuffePlanningProps, MuffeQuestion, MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';
import { SavedMuffePairs } from './SavedMuffePairs.tsx';
import { type SavedSplice, SpliceRemoval } from './SpliceRemoval.tsx';
import { useMuffeDraft } from './useMuffeDraft.ts';
import { useMuffeSave } from './useMuffeSave.ts';
import { useWaitingFeeders } from './useWaitingFeeders.ts';
import './muffePlanning.css';

interface Props extends MuffeWorkspaceProps, Pick<MuffePlanningProps, 'onAsk'> {
  readonly question: MuffeQuestion | undefined;
}

/** The plan of a closure as long as it can be edited here: where its cables lead, and how far each of them is. */
export function MuffePlanning({ question, ...props }: Props) {
  const { projectId, muffeId, workspace } = props;
  const tubes = useMemo(() => indexTubes(workspace), [workspace]);
  const planning = useMuffeDraft({ ...props, tubes });
  const save = useMuffeSave({ ...props, tubes, planning });
  const { draft, reserved } = planning;
  const { mapping } = draft;
  const splices = useMemo(
    () => [...workspace.assignments, ...listPairs({ mapping }, tubes)],
    [workspace, mapping, tubes],
  );
  const feeder = workspace.cables.find(({ id }) => id === draft.feeder);
  const choices = { reserved, splices, isChoosing: feeder !== undefined };
  const light = useLight({ projectId, ownerId: muffeId, workspace }, choices);
  const heading = useFocusOnChange<HTMLHeadingElement>(feeder?.id ?? '');
  const [asked, takeOut] = useState<readonly SavedSplice[]>([]);
  const removed = workspace.assignments.filter(({ id }) => asked.some((splice) => splice.id === id));
  const work = useRef<HTMLDivElement>(null);
  const [waiting, onTicked] = useWaitingFeeders({ ...props, tubes });
  const parts = {
    ...props,
    tubes,
    planning,
    save,
    light,
    feeder,
    waiting,
    onTicked,
    onTakeOut: takeOut,
  };

  async function finishRemoval() {
    takeOut([]);
    const fresh = await props.refresh();
    if (fresh) planning.rebase(fresh);
    takeLostFocus(work.current);
  }

  if (question) return <MuffeQuestionPanel {...parts} question={question} />;
  return (
    <div className={feeder ? 'muffe-planning has-feeder' : 'muffe-planning'}>
      <MuffeFeederList {...parts} heading={feeder ? undefined : heading} />
      <div className="work" ref={work} tabIndex={-1}>
        {feeder && <MuffeFeeder {...parts} feeder={feeder} heading={heading} />}
        <MuffeSavePanel {...parts} />
        <SavedMuffePairs {...parts} />
      </div>
      {asked.length > 0 && (
        <SpliceRemoval
          {...parts}
          splices={removed}
          onClose={() => takeOut([])}
          onRemoved={() => void finishRemoval()}
        />
      )}
    </div>
  );
}
