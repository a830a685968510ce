import { useQuery } from '@tanstack/react-query';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { countQuery } from '../../core/api/readQuery.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { PopDetail } from '../../core/contracts/pops.ts';
import type { MenuTile } from '../../core/ui/MenuGrid.tsx';
import { countWork, type SectionWork, sectionTile, type TileLook } from '../../editing/sectionTile.ts';
import { useSectionLinks } from '../../editing/useSectionLinks.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useObjectCounts } from '../useObjectCounts.ts';
import { evsPath } from './evsListQuery.ts';
import { popMilestoneQuery } from './popMilestoneQuery.ts';
import { popPath } from './popPath.ts';
import type { PopSection } from './popSections.ts';

/** Links to the sections of a POP, with the amount of work or the number of entries in each. */
export function usePopTiles(pop: PopDetail, { role }: Pick<User, 'role'>): readonly MenuTile[] {
  const { t } = useTexts();
  const linkTo = useSectionLinks<PopSection>('Pop', pop);
  const { projectId, id, completed, required, cables } = pop;
  const { data: evsCount } = useQuery(
    countQuery(queryKeys.reziz('evsList', id, 'count'), evsPath(pop, role, { page: 1 })),
  );
  const { data: milestone } = useQuery(popMilestoneQuery(pop));
  const { photoCount, commentCount } = useObjectCounts(
    { projectId, kind: 'Pop', objectId: id },
    {
      key: queryKeys.reziz('popComments', id, 'count'),
      path: joinPaths(popPath(pop), apiPath`/comments?page=1`),
    },
  );
  const installation =
    milestone && t(`screenNav.popTiles.${milestone.installationComplete ? 'done' : 'pending'}`);

  const tile = (work: SectionWork & PopSection, look?: TileLook) =>
    sectionTile('Pop', work, linkTo(work), look);
  return [
    tile('evs', { badge: evsCount }),
    tile('splice-plan', { ...countWork(completed, required), accent: 'primary' }),
    tile('cables', { badge: cables.length }),
    tile('installation', {
      badge: installation,
      left: milestone && (milestone.installationComplete ? 0 : 1),
    }),
    tile('photos', { badge: photoCount }),
    tile('comments', { badge: commentCount }),
    ...(role === 'ADMIN' ? [tile('details')] : []),
  ];
}
