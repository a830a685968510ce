import type { PlanningEvs } from '../../src/core/contracts/planning.ts';
import { found } from '../Refusal.ts';
import { findActivePlan, findDraft } from '../records/findPlan.ts';
import type { EvsRecord } from '../records/network.ts';
import type { AssignmentRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { fiberRanges } from './assignmentView.ts';

type PositionState = PlanningEvs['positions'][number]['state'];

/** An EVS as somebody sees it who looks for a free position. */
export function planningEvsView(project: ProjectRecord, evs: EvsRecord): PlanningEvs {
  const { id, number, version, popId, occupancyConfirmedAt, cassettes } = evs;
  return {
    id,
    number,
    version,
    popId,
    pop: { designation: found(project.pops.get(popId)).designation },
    occupancyConfirmedAt,
    positions: cassettes.flatMap((cassette) =>
      cassette.positions.map((position) => {
        const { rezizFrom, rezizTo } = fiberRanges[position.code];
        return {
          ...position,
          cassetteId: cassette.id,
          cassetteNumber: cassette.number,
          cassetteRezizRange: [rezizFrom, rezizTo],
          state: occupancyConfirmedAt === null ? 'UNKNOWN' : findState(project, popId, position.id),
        };
      }),
    ),
  };
}

/** The draft tells what is to come; what has been spliced stays where it is. */
function findState(project: ProjectRecord, popId: string, positionId: string): PositionState {
  const active = findActivePlan(project, popId)?.assignments ?? [];
  const planned = findDraft(project, popId)?.assignments ?? active;
  const isHere = (splice: AssignmentRecord) => splice.positionId === positionId;
  const spliced = active.filter((splice) => isHere(splice) && splice.progress.completed);
  const claims = [...spliced, ...planned.filter(isHere)];
  if (new Set(claims.map(({ sourceTubeId }) => sourceTubeId)).size > 1) return 'CONFLICT';
  if (spliced.length > 0) return 'OCCUPIED';
  return claims.length > 0 ? 'RESERVED' : 'FREE';
}
