import type { User } from '../../core/contracts/accounts.ts';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { MenuGrid } from '../../core/ui/MenuGrid.tsx';
import type { ShownQuery } from '../../core/ui/QueryState.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { ListedWarnings } from '../../field-work/remaining/ListedWarnings.tsx';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PlacedHeader } from '../PlacedHeader.tsx';
import { nameMuffe } from './nameMuffe.ts';
import { useMuffeTiles } from './useMuffeTiles.ts';
import { useMuffeWorks } from './useMuffeWorks.ts';

interface Props {
  readonly muffe: MuffeDetail;
  readonly user: User;
  /** The query that reads the closure. */
  readonly query: ShownQuery;
}

/** The state and the position of a closure, and links to its sections. */
export function MuffeOverview({ muffe, user, query }: Props) {
  const { t } = useTexts();
  const isAdmin = user.role === 'ADMIN';
  const works = useMuffeWorks(muffe, 1);
  const tiles = useMuffeTiles(muffe, works.data?.items ?? [], isAdmin);
  const { isHouseDistribution, spliceCompleted, spliceRequired } = muffe;
  return (
    <>
      <PlacedHeader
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
        place={muffe.schacht}
        delivery={<WorkDelivery projectId={muffe.projectId} objectId={muffe.id} />}
        query={query}
        refresh={{
          isFetching: query.isFetching || works.isFetching,
          refetch: () => Promise.all([query.refetch(), works.refetch()]),
        }}
      >
        <ListedWarnings projectId={muffe.projectId} objectId={muffe.id} />
      </PlacedHeader>
      <MenuGrid items={tiles} testId="muffe-menu-grid" />
      <ObjectEditTools projectId={muffe.projectId} kind="Muffe" id={muffe.id} canEdit={isAdmin} />
    </>
  );
}
