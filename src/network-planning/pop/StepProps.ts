import type { Dispatch, RefObject, SetStateAction } from 'react';
import type { PlanningCable, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import type { PopPlace } from '../../splice-plans/popWorkspaceQuery.ts';
import type { PopCable } from './popCable.ts';
import type { PopDraft } from './popDraft.ts';

/** What each step of planning one cable works on. */
export interface StepProps {
  readonly place: PopPlace;
  /** All at the POP. */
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
  /** Has the server place the tubes; positions chosen by hand hold. */
  readonly onReview: (overrides?: PopDraft['overrides']) => void;
}
