import type { ApiPath } from '../../core/api/apiPath.ts';
import type { MuffeWorkspace, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import type { MuffeDraft } from './useMuffeDraft.ts';
import type { MuffeSave } from './useMuffeSave.ts';

/** The planning data of a closure. */
export interface MuffeWorkspaceProps {
  readonly projectId: string;
  readonly muffeId: string;
  /** Path of the workspace. */
  readonly path: ApiPath;
  readonly workspace: MuffeWorkspace;
  /** Refetches the workspace. Resolves to undefined if that fails. */
  readonly refresh: () => Promise<MuffeWorkspace | undefined>;
}

/** A question to the user that replaces the plan until it is answered. */
export type MuffeQuestion = 'kvz' | 'muffen' | 'feeder' | 'trunk' | 'active' | 'reserves';

/** Props of all components that plan a closure. */
export interface MuffePlanningProps extends MuffeWorkspaceProps {
  readonly tubes: TubeIndex;
  readonly planning: MuffeDraft;
  readonly save: MuffeSave;
  /** The cable to a cabinet or another closure whose splices are being planned. */
  readonly feeder: PlanningCable | undefined;
  readonly onAsk: (question: MuffeQuestion | undefined) => void;
  /** The feeders for which tubes are selected, but not assigned yet. */
  readonly waiting: readonly PlanningCable[];
  readonly onTicked: () => void;
}
