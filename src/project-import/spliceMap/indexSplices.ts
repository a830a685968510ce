import type {
  PreviewCable,
  PreviewModel,
  PreviewMuffeAssignment,
  PreviewMuffePlan,
} from '../../core/contracts/importPreview.ts';
import { groupBy } from '../../core/display/groupBy.ts';

export interface FeedingSplice {
  readonly plan: PreviewMuffePlan;
  readonly splice: PreviewMuffeAssignment;
}

/** Data for the view of a cabinet: its cable, and the splices that end on that cable. */
export interface SpliceIndex {
  readonly cableByKey: ReadonlyMap<string, PreviewCable>;
  readonly splicesByTargetCable: ReadonlyMap<string, readonly FeedingSplice[]>;
}

export function indexSplices({ cables, muffePlans }: PreviewModel): SpliceIndex {
  const splices = muffePlans.flatMap((plan) =>
    plan.assignments.flatMap((splice) =>
      splice.targetCableKey ? [{ plan, splice, target: splice.targetCableKey }] : [],
    ),
  );
  return {
    cableByKey: new Map(cables.map((cable) => [cable.key, cable])),
    splicesByTargetCable: groupBy(splices, ({ target }) => target),
  };
}
