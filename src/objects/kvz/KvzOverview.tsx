import type { User } from '../../core/contracts/accounts.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { MenuGrid } from '../../core/ui/MenuGrid.tsx';
import type { ShownQuery } from '../../core/ui/QueryState.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { ListedWarnings } from '../../field-work/remaining/ListedWarnings.tsx';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PlacedHeader } from '../PlacedHeader.tsx';
import { ImportWarningsPanel } from '../project/ImportWarningsPanel.tsx';
import { nameKvz } from './nameKvz.ts';
import { useKvzTiles } from './useKvzTiles.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly user: User;
  /** The query that reads the cabinet. */
  readonly query: ShownQuery;
}

/** The state and the position of a cabinet, and links to its sections. */
export function KvzOverview({ kvz, user, query }: Props) {
  const { t } = useTexts();
  const { projectId, id, version } = kvz;
  const isAdmin = user.role === 'ADMIN';
  const tiles = useKvzTiles(kvz, isAdmin);
  return (
    <>
      <PlacedHeader
        testId="kvz-header-card"
        eyebrow={t('kvz')}
        title={nameKvz(kvz)}
        place={kvz}
        measured={{ projectId, kind: 'Kvz', objectId: id, label: cleanLabel(kvz.number, 'KVz'), version }}
        status={kvz.status}
        progress={kvz.workProgress}
        progressLabel={t('workProgress')}
        delivery={<WorkDelivery projectId={projectId} objectId={id} />}
        query={query}
      >
        <ListedWarnings projectId={projectId} objectId={id} issues={kvz.issues} />
      </PlacedHeader>
      <MenuGrid items={tiles} testId="kvz-menu-grid" />
      {isAdmin && <ImportWarningsPanel projectId={projectId} kvzNumber={kvz.number} />}
      <ObjectEditTools projectId={projectId} kind="Kvz" id={id} canEdit={isAdmin} />
    </>
  );
}
