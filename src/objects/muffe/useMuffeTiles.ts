import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import type { MenuTile } from '../../core/ui/MenuGrid.tsx';
import { readMuffeCassetteCount } from '../../editing/pickers/MuffeCassetteChoice.tsx';
import { type SectionWork, sectionTile } from '../../editing/sectionTile.ts';
import { useSectionLinks } from '../../editing/useSectionLinks.ts';
import { useObjectCounts } from '../useObjectCounts.ts';
import { muffePath } from './muffePath.ts';
import type { MuffeSection } from './muffeSections.ts';

/** The ways to the work on a closure, with how much there is of each. */
export function useMuffeTiles(muffe: MuffeDetail, isAdmin: boolean): readonly MenuTile[] {
  const linkTo = useSectionLinks<MuffeSection>('Muffe', muffe);
  const { projectId, id } = muffe;
  const path = joinPaths(muffePath(muffe), apiPath`/comments`);
  const { photoCount, commentCount } = useObjectCounts(
    { projectId, kind: 'Muffe', objectId: id },
    { key: queryKeys.muffeComments(path, 'count'), path: withQuery(path, { page: 1 }) },
  );

  const tile = (work: SectionWork & MuffeSection, badge?: string | number) =>
    sectionTile('Muffe', work, linkTo(work), { badge });
  // Splices are made in the field's own view, also by whoever came for the server's records.
  const spliceMap = sectionTile('Muffe', 'splice-map', `${objectPath(projectId, 'Muffe', id)}/splice-map`, {
    badge: `${muffe.spliceCompleted}/${muffe.spliceRequired}`,
    accent: 'primary',
  });
  return [
    tile('checklist', countChecks(muffe)),
    ...(muffe.isHouseDistribution ? [] : [spliceMap]),
    tile('works', muffe.workCount),
    tile('trace'),
    tile('photos', photoCount),
    tile('comments', commentCount),
    ...(isAdmin ? [tile('details')] : []),
  ];
}

/** The choice of the cassettes counts as one more item. */
function countChecks({ checklist, installedCassettes }: MuffeDetail): string {
  const done = checklist.filter(({ completed }) => completed).length;
  const isChosen = readMuffeCassetteCount(installedCassettes) !== null;
  return `${done + Number(isChosen)}/${checklist.length + 1}`;
}
