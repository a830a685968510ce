import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { MuffeCableWork, MuffeDetail } from '../../core/contracts/muffe.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import type { MenuTile } from '../../core/ui/MenuGrid.tsx';
import { readMuffeCassetteCount } from '../../editing/pickers/MuffeCassetteChoice.tsx';
import { countWork, type SectionWork, sectionTile, type TileLook } from '../../editing/sectionTile.ts';
import { useSectionLinks } from '../../editing/useSectionLinks.ts';
import { useListedWork } from '../../field-work/remaining/useListedWork.ts';
import { useObjectCounts } from '../useObjectCounts.ts';
import { muffePath } from './muffePath.ts';
import type { MuffeSection } from './muffeSections.ts';

/** Links to the sections of a closure, with the amount of work or the number of entries in each. */
export function useMuffeTiles(
  muffe: MuffeDetail,
  /** The directions on the current page of their list. */
  works: readonly MuffeCableWork[],
  isAdmin: boolean,
): readonly MenuTile[] {
  const linkTo = useSectionLinks<MuffeSection>('Muffe', muffe);
  const { projectId, id } = muffe;
  // If one page doesn't contain all directions, uses those in the list of remaining work.
  const listed = useListedWork(projectId, id)?.snapshot?.works;
  const directions = works.length < muffe.workCount && listed ? listed : works;
  const path = joinPaths(muffePath(muffe), apiPath`/comments`);
  const { photoCount, commentCount } = useObjectCounts(
    { projectId, kind: 'Muffe', objectId: id },
    { key: queryKeys.muffeComments(path, 'count'), path: withQuery(path, { page: 1 }) },
  );

  const tile = (work: SectionWork & MuffeSection, look?: TileLook) =>
    sectionTile('Muffe', work, linkTo(work), look);
  // Opens the field work view even from the online page, since users normally record splices there.
  const spliceMap = sectionTile('Muffe', 'splice-map', `${objectPath(projectId, 'Muffe', id)}/splice-map`, {
    ...countWork(muffe.spliceCompleted, muffe.spliceRequired),
    accent: 'primary',
  });
  return [
    tile('checklist', countChecks(muffe)),
    ...(muffe.isHouseDistribution ? [] : [spliceMap]),
    tile('works', countDirections(muffe, directions)),
    tile('trace'),
    tile('photos', { badge: photoCount }),
    tile('comments', { badge: commentCount }),
    ...(isAdmin ? [tile('details')] : []),
  ];
}

/**
 * Counts only the prepared directions as done. A house distribution has no progress, since its directions are
 * read-only.
 */
function countDirections(
  { isHouseDistribution, workCount }: MuffeDetail,
  directions: readonly { readonly prepared: boolean }[],
): TileLook {
  if (isHouseDistribution || directions.length < workCount) return { badge: workCount };
  return countWork(directions.filter(({ prepared }) => prepared).length, workCount);
}

/** Choosing the number of cassettes counts as one more item. */
function countChecks({ checklist, installedCassettes }: MuffeDetail): TileLook {
  const done = checklist.filter(({ completed }) => completed).length;
  const isChosen = readMuffeCassetteCount(installedCassettes) !== null;
  return countWork(done + Number(isChosen), checklist.length + 1);
}
