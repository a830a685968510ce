import type { Dispatch, RefObject, SetStateAction } from 'react';
import type { PlanningCable, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { PopPlace } from '../../splice-plans/popWorkspaceQuery.ts';
import type { PopCable } from './popCable.ts';
import type { PopDraft } from './popDraft.ts';

/** Props of all steps of planning a cable at a POP. */
export interface StepProps {
  readonly place: PopPlace;
  /** All cables at the POP. */
  readonly cables: readonly PlanningCable[];
  readonly cable: PlanningCable;
  readonly popCable: PopCable;
  readonly plan: PopWorkspace['plan'];
  readonly draft: PopDraft;
  readonly setDraft: Dispatch<SetStateAction<PopDraft>>;
  readonly heading: RefObject<HTMLHeadingElement | null>;
}

export interface ReviewProps extends StepProps {
  readonly isReviewing: boolean;
  /** Determines a position for each tube, keeps those chosen by hand (`overrides`), and opens step 3. */
  readonly onReview: (overrides?: PopDraft['overrides']) => void;
}
