import type { User } from '../../core/contracts/accounts.ts';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { MenuGrid } from '../../core/ui/MenuGrid.tsx';
import { ObjectHeader } from '../../core/ui/ObjectHeader.tsx';
import { QueryState, type ShownQuery } from '../../core/ui/QueryState.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { MapLinks } from '../MapLinks.tsx';
import { RefreshButton } from '../RefreshButton.tsx';
import { nameMuffe } from './nameMuffe.ts';
import { useMuffeTiles } from './useMuffeTiles.ts';
import { useMuffeWorks } from './useMuffeWorks.ts';

interface Props {
  readonly muffe: MuffeDetail;
  readonly user: User;
  /** What brings the closure. */
  readonly query: ShownQuery;
  /** The page of its directions that is opened next. */
  readonly worksPage: number;
}

/** How a closure stands, where it is, and the ways to the work on it. */
export function MuffeOverview({ muffe, user, query, worksPage }: Props) {
  const { t } = useTexts();
  const isAdmin = user.role === 'ADMIN';
  const tiles = useMuffeTiles(muffe, isAdmin);
  const works = useMuffeWorks(muffe, worksPage);
  const { isHouseDistribution, spliceCompleted, spliceRequired } = muffe;
  return (
    <>
      <ObjectHeader
        testId="muffe-header-card"
        eyebrow={
          isHouseDistribution
            ? t('houseDistribution.badge')
            : `${t('network.muffe')} · ${t('reziz.splicingProgress')}: ${spliceCompleted}/${spliceRequired}`
        }
        title={nameMuffe(muffe)}
        status={muffe.status}
        progress={muffe.workProgress}
        progressLabel={t('workProgress')}
      >
        <MapLinks place={muffe.schacht}>
          <RefreshButton
            query={{
              isFetching: query.isFetching || works.isFetching,
              refetch: () => Promise.all([query.refetch(), works.refetch()]),
            }}
          />
        </MapLinks>
        <QueryState query={query} />
      </ObjectHeader>
      <MenuGrid items={tiles} testId="muffe-menu-grid" />
      <ObjectEditTools projectId={muffe.projectId} kind="Muffe" id={muffe.id} canEdit={isAdmin} />
    </>
  );
}
