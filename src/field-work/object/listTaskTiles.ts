import type { MenuTile } from '../../core/ui/MenuGrid.tsx';
import { countWork, type SectionWork, sectionTile, type TileLook } from '../../editing/sectionTile.ts';
import { isArchivedCancelled } from '../../offline/queue/classifyOperation.ts';
import { findQueuedOperations } from '../../offline/queue/findQueuedOperations.ts';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import { translate } from '../../translations/translate.ts';
import { countSplices } from './countSplices.ts';
import { groupByEvs } from './groupByEvs.ts';
import { isTicked } from './isTicked.ts';
import { describePopInstallation, listChecklist, listDirections } from './listFieldChecks.ts';
import type { ObjectWork } from './ObjectWork.ts';
import { readCassetteChoice } from './readCassetteChoice.ts';

interface Options {
  /** The URL of the object's page. */
  readonly path: string;
  readonly canOpenDetails: boolean;
}

/** The tiles that lead to the tasks at an object, with the progress of each task. */
export function listTaskTiles(work: ObjectWork, { path, canOpenDetails }: Options): MenuTile[] {
  const common: Tile[] = [
    { key: 'photos', badge: countQueuedPhotos(work) || undefined },
    { key: 'comments', badge: countComments(work) },
    ...(canOpenDetails ? [{ key: 'details' } as const] : []),
  ];
  const tiles = [...listOwnTiles(work), ...common];
  return tiles.map(({ key, ...tile }) => sectionTile(work.object.kind, key, `${path}/${key}`, tile));
}

type Tile = TileLook & { readonly key: SectionWork };

function listOwnTiles(work: ObjectWork): Tile[] {
  const { object, snapshot, remaining, latest } = work;
  const splices = countSplices(object.assignments ?? [], latest);
  const splicePlan = { ...countWork(splices.done, splices.total), accent: 'primary' } as const;
  switch (object.kind) {
    case 'Kvz':
      return [
        { key: 'checklist', ...countChecks(work) },
        { key: 'cassettes', ...countKvzCassettes(work) },
        { key: 'cables', badge: remaining.cables.length },
        { key: 'trace' },
      ];
    case 'Muffe':
      return [
        { key: 'checklist', ...countChecks(work) },
        ...(isHouseDistribution(object, snapshot) ? [] : [{ key: 'splice-map', ...splicePlan } as const]),
        { key: 'works', ...countDirections(work) },
        { key: 'trace' },
      ];
    case 'Pop': {
      const isDone = isTicked(describePopInstallation(object, snapshot), work);
      return [
        { key: 'evs', badge: groupByEvs(object.assignments ?? []).length },
        { key: 'splice-plan', ...splicePlan },
        { key: 'cables', badge: remaining.cables.length },
        {
          key: 'installation',
          badge: translate(isDone ? 'screenNav.popTiles.done' : 'screenNav.popTiles.pending'),
          left: isDone ? 0 : 1,
        },
      ];
    }
  }
}

/** For a closure, the choice of its cassettes counts as one more item. */
function countChecks(work: ObjectWork): TileLook {
  const { object, snapshot } = work;
  const checks = listChecklist(object, snapshot, true).map((check) => isTicked(check, work));
  const all = object.kind === 'Muffe' ? [...checks, readCassetteChoice(work) !== null] : checks;
  return countWork(all.filter(Boolean).length, all.length);
}

/** The directions of a house distribution are read-only, so none of them counts as unfinished. */
function countDirections(work: ObjectWork): TileLook {
  const { object, snapshot, stored } = work;
  const directions = listDirections(object, snapshot, stored.cables);
  if (isHouseDistribution(object, snapshot)) return { badge: directions.length };
  return countWork(directions.filter((check) => isTicked(check, work)).length, directions.length);
}

function countKvzCassettes({ object, snapshot, latest }: ObjectWork): TileLook {
  const queued = latest('KVZ_CASSETTES', object.id)?.wire.payload.installed;
  return countWork(queued ?? snapshot.installedCassettes ?? 0, snapshot.plannedCassettes ?? 0);
}

function countComments({ object, stored, operations }: ObjectWork): number {
  const queued = operations.filter(
    ({ wire, syncStatus }) =>
      wire.operationType === 'COMMENT' && wire.objectId === object.id && syncStatus !== 'SYNCED',
  );
  return stored.comments.filter(({ objectId }) => objectId === object.id).length + queued.length;
}

/** Searches the whole queue, including refused photos. */
function countQueuedPhotos({ object, stored, queue }: ObjectWork): number {
  return findQueuedOperations(queue, object.id).filter(
    (operation) =>
      operation.wire.operationType === 'PHOTO_UPLOAD' &&
      operation.wire.projectId === stored.project.id &&
      operation.syncStatus !== 'SYNCED' &&
      !isArchivedCancelled(operation),
  ).length;
}
