import { useMemo } from 'react';
import type { MuffeWorkspace, WorkspaceSaved } from '../../core/contracts/networkPlanning.ts';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { indexTubes } from './indexWorkspace.ts';
import { MuffeFeeder } from './MuffeFeeder.tsx';
import { MuffeFeederList } from './MuffeFeederList.tsx';
import { MuffeQuestionPanel } from './MuffeQuestionPanel.tsx';
import { MuffeSavePanel } from './MuffeSavePanel.tsx';
import type { MuffePlanningProps, MuffeQuestion, MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';
import { SavedMuffePairs } from './SavedMuffePairs.tsx';
import { useMuffeDraft } from './useMuffeDraft.ts';
import { useMuffeSave } from './useMuffeSave.ts';
import { useWaitingFeeders } from './useWaitingFeeders.ts';
import './muffePlanning.css';

interface Props extends MuffeWorkspaceProps, Pick<MuffePlanningProps, 'onAsk'> {
  readonly question: MuffeQuestion | undefined;
}

/** Edits the plan of a closure: a list of the cables that leave it, and the splices of the selected one. */
export function MuffePlanning({ question, ...props }: Props) {
  const { workspace } = props;
  const tubes = useMemo(() => indexTubes(workspace), [workspace]);
  const planning = useMuffeDraft({ ...props, tubes });
  const save = useMuffeSave({ ...props, tubes, planning });
  const feeder = workspace.cables.find(({ id }) => id === planning.draft.feeder);
  const heading = useFocusOnChange<HTMLHeadingElement>(feeder?.id ?? '');
  const [waiting, onTicked] = useWaitingFeeders({ ...props, tubes });
  const judged = withValidation(workspace, save.saved);
  const parts = { ...props, workspace: judged, tubes, planning, save, feeder, waiting, onTicked };

  if (question) return <MuffeQuestionPanel {...parts} question={question} />;
  return (
    <div className={feeder ? 'muffe-planning has-feeder' : 'muffe-planning'}>
      <MuffeFeederList {...parts} heading={feeder ? undefined : heading} />
      <div className="work">
        {feeder && <MuffeFeeder {...parts} feeder={feeder} heading={heading} />}
        <MuffeSavePanel {...parts} />
        <SavedMuffePairs {...parts} />
      </div>
    </div>
  );
}

/**
 * Adds the validation from the last save if the workspace has none. The workspace's own takes precedence, since
 * cables may have been added after the save.
 */
function withValidation(workspace: MuffeWorkspace, saved: WorkspaceSaved | undefined): MuffeWorkspace {
  const { plan, validation } = workspace;
  if (validation || !saved?.validation || saved.version !== plan?.version) return workspace;
  return { ...workspace, validation: saved.validation };
}
