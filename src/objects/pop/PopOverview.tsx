import type { User } from '../../core/contracts/accounts.ts';
import type { PopDetail } from '../../core/contracts/pops.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { MenuGrid } from '../../core/ui/MenuGrid.tsx';
import type { ShownQuery } from '../../core/ui/QueryState.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { ListedWarnings } from '../../field-work/remaining/ListedWarnings.tsx';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PlacedHeader } from '../PlacedHeader.tsx';
import { readPopPercent, readPopStatus } from './popProgress.ts';
import { usePopTiles } from './usePopTiles.ts';

interface Props {
  readonly pop: PopDetail;
  readonly user: User;
  /** The query that reads the POP. */
  readonly query: ShownQuery;
}

/** The splicing progress of a POP, and links to its sections. */
export function PopOverview({ pop, user, query }: Props) {
  const { t } = useTexts();
  const { projectId, id, version, completed, required } = pop;
  const name = cleanLabel(pop.designation, 'PoP');
  return (
    <>
      <PlacedHeader
        testId="pop-header-card"
        eyebrow={pop.physicalType === 'MFG' ? 'MFG' : t('pop.title')}
        title={name}
        place={pop}
        measured={{ projectId, kind: 'Pop', objectId: id, label: name, version }}
        status={readPopStatus(pop)}
        statusLabel={t(`pop.statuses.${pop.spliceStatus}`)}
        progress={readPopPercent(pop)}
        progressLabel={`${t('reziz.splicingProgress')}: ${completed}/${required}`}
        delivery={<WorkDelivery projectId={projectId} objectId={id} />}
        query={query}
      >
        <ListedWarnings projectId={projectId} objectId={id} />
      </PlacedHeader>
      <MenuGrid items={usePopTiles(pop, user)} testId="pop-menu-grid" />
      <ObjectEditTools projectId={projectId} kind="Pop" id={id} canEdit={user.role === 'ADMIN'} />
    </>
  );
}
