import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { listedKind } from '../../offline/work/isHouseDistribution.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';

interface Selection {
  readonly kind: WorkObjectKind;
  /** If set, only closures in this manhole are listed, including house distributions. */
  readonly schachtId?: string;
  /** If set, only objects assigned to this user are listed. */
  readonly assigneeId?: string;
}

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
