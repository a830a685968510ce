import type { ApiPath } from '../../core/api/apiPath.ts';
import type { MuffeWorkspace, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import type { MuffeDraft } from './useMuffeDraft.ts';
import type { MuffeSave } from './useMuffeSave.ts';

/** The planning of a closure, as it was read. */
export interface MuffeWorkspaceProps {
  readonly projectId: string;
  readonly muffeId: string;
  /** Of the workspace. */
  readonly path: ApiPath;
  readonly workspace: MuffeWorkspace;
  /** Reads the workspace anew; gives nothing when that failed. */
  readonly refresh: () => Promise<MuffeWorkspace | undefined>;
}

/** What takes the place of the plan until it is answered. */
export type MuffeQuestion = 'kvz' | 'muffen' | 'feeder' | 'trunk' | 'active' | 'reserves';

/** What every part of the planning works on. */
export interface MuffePlanningProps extends MuffeWorkspaceProps {
  readonly tubes: TubeIndex;
  readonly planning: MuffeDraft;
  readonly save: MuffeSave;
  /** The cable whose splices are planned. */
  readonly feeder: PlanningCable | undefined;
  readonly onAsk: (question: MuffeQuestion | undefined) => void;
  /** The cables for which tubes are ticked that aren't assigned yet. */
  readonly waiting: readonly PlanningCable[];
  readonly onTicked: () => void;
}
