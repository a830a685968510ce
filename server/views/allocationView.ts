/*
 * Describes how a cabinet can be fed and how it is fed already, reading only the project's
 * records. One function gathers the cabinet's open tubes, the reserves grouped by the cable they
 * lie in, and the splices in use. For each of those splices it calls the second function, which is
 * exported too and also works for a bare pair of tube ids. Lookups by id go through `found`, so
 * the code after them can rely on a record.
 */
import type { ReleasePreview, ReserveAllocation } from '../../src/core/contracts/planning.ts';
import { found } from '../Refusal.ts';
import {
  type CabinetFeed,
  isKeptByCabinet,
  listFeedingSplices,
  listOpenTubes,
  listReserves,
} from '../records/findFeed.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CableRecord, TubeRecord } from '../records/network.ts';
import type { AssignmentRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** The reserves of a closure that can feed a cabinet, and the splices that feed it already. */
export function allocationView(project: ProjectRecord, feed: CabinetFeed): ReserveAllocation {
  const { kvz, muffe, cable, plan } = feed;
  const reserves = listReserves(project, plan);
  // The set drops repeated cable ids and keeps the order in which they first appear. Reserves in
  // cables X, Y, X give the sources X, Y, and the filter below puts both reserves of X into one
  // entry.
  const sources = [...new Set(reserves.map(({ cableId }) => cableId))];
  // Tubes that the cabinet keeps are no targets for a reserve. If none remain, the target cable is
  // still shown, with an empty list.
  const openTubes = listOpenTubes(project, feed).filter((tube) => !isKeptByCabinet(feed, tube));
  return {
    projectVersion: project.version,
    planVersion: plan.version,
    kvz: { number: kvz.number, address: kvz.address },
    muffe: { designation: muffe.designation },
    targetCable: { ...cableView(cable), tubes: openTubes.map(tubeView) },
    sourceCables: sources.map((id) => ({
      id,
      ...cableView(found(project.cables.get(id))),
      reserves: reserves.filter(({ cableId }) => cableId === id).map(tubeView),
    })),
    currentAssignments: listFeedingSplices(project, feed).map((splice) => {
      const { sourceCable, hkBd, bd } = describeFeed(project, feed, splice);
      const { startedAt, completed } = splice.progress;
      return { assignmentId: splice.id, sourceCable, hkBd, bd, started: startedAt !== null, completed };
    }),
  };
}

/** Describes a splice that feeds a cabinet: its two cables and tubes. */
export function describeFeed(
  project: ProjectRecord,
  { kvz }: CabinetFeed,
  { sourceTubeId, targetTubeId }: Pick<AssignmentRecord, 'sourceTubeId' | 'targetTubeId'>,
): Omit<ReleasePreview, 'token'> {
  // Both tubes take the same path, from the tube to its cable. The result keeps the order of the
  // ids, on which the destructuring relies.
  const [source, target] = [sourceTubeId, targetTubeId].map((id) => {
    const { number, cableId } = found(project.tubes.get(id ?? ''));
    return { number, ...cableView(found(project.cables.get(cableId))) };
  });
  // `number` is the tube's, because the spread `cableView` adds no field of that name that could
  // overwrite it.
  return {
    sourceCable: found(source).designation,
    hkBd: found(source).number,
    targetCable: found(target).designation,
    bd: found(target).number,
    kvz: kvz.number,
  };
}

function cableView(cable: CableRecord) {
  return { designation: nameCable(cable), rezizCount: cable.rezizCount };
}

function tubeView({ id, number }: TubeRecord) {
  return { tubeId: id, number };
}
