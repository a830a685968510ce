import { useQuery } from '@tanstack/react-query';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { countQuery } from '../../core/api/readQuery.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { listKvzItems } from '../../core/display/listKvzItems.ts';
import type { MenuTile } from '../../core/ui/MenuGrid.tsx';
import { countWork, type SectionWork, sectionTile, type TileLook } from '../../editing/sectionTile.ts';
import { useSectionLinks } from '../../editing/useSectionLinks.ts';
import { useObjectCounts } from '../useObjectCounts.ts';
import { kvzPath } from './kvzPath.ts';
import type { KvzSection } from './kvzSections.ts';

/** Links to the sections of a cabinet, with the amount of work or the number of entries in each. */
export function useKvzTiles(kvz: KvzDetail, isAdmin: boolean): readonly MenuTile[] {
  const linkTo = useSectionLinks<KvzSection>('Kvz', kvz);
  const { projectId, id } = kvz;
  const { data: cables } = useQuery(
    countQuery(queryKeys.reziz('kvz-summary', id), apiPath`/projects/${projectId}/cables?kvzId=${id}`),
  );
  const { photoCount, commentCount } = useObjectCounts(
    { projectId, kind: 'Kvz', objectId: id },
    {
      key: queryKeys.comments(kvzPath(kvz), 'preview'),
      path: joinPaths(kvzPath(kvz), apiPath`/comments?page=1`),
    },
  );
  const items = listKvzItems(kvz);
  const done = items.filter(({ completed }) => completed).length;

  const tile = (work: SectionWork & KvzSection, look?: TileLook) =>
    sectionTile('Kvz', work, linkTo(work), look);
  return [
    tile('checklist', countWork(done, items.length)),
    tile('cassettes', countWork(kvz.installedCassettes, kvz.plannedCassettes)),
    tile('cables', { badge: cables }),
    tile('trace'),
    tile('photos', { badge: photoCount }),
    tile('comments', { badge: commentCount }),
    ...(isAdmin ? [tile('details')] : []),
  ];
}
