import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { listedKind } from '../../offline/work/isHouseDistribution.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';

interface Selection {
  readonly kind: WorkObjectKind;
  /** Only the closures in this manhole, whatever they serve. */
  readonly schachtId?: string;
  /** Only what this person is to work on. */
  readonly assigneeId?: string;
}

/** The objects of one list. */
export function selectListed(
  descriptions: readonly ObjectRemainingWork[],
  { kind, schachtId, assigneeId }: Selection,
): ObjectRemainingWork[] {
  return descriptions.filter(({ object, snapshot }) => {
    if (assigneeId !== undefined && object.assignee?.id !== assigneeId) return false;
    if (kind === 'Muffe' && schachtId !== undefined) {
      return object.kind === 'Muffe' && snapshot?.schachtId === schachtId;
    }
    return listedKind(object, snapshot) === kind;
  });
}
