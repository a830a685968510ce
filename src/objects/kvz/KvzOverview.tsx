import { MapPin, Route } from 'lucide-react';
import type { User } from '../../core/contracts/accounts.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { buildMapLink } from '../../core/contracts/mapLink.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { MenuGrid } from '../../core/ui/MenuGrid.tsx';
import { ObjectHeader } from '../../core/ui/ObjectHeader.tsx';
import { QueryState, type ShownQuery } from '../../core/ui/QueryState.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { GpsCoordinateButton } from '../../views/map/GpsCoordinateButton.tsx';
import { ImportWarningsPanel } from '../project/ImportWarningsPanel.tsx';
import { RefreshButton } from '../RefreshButton.tsx';
import { nameKvz } from './nameKvz.ts';
import { useKvzTiles } from './useKvzTiles.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly user: User;
  /** What brings the cabinet. */
  readonly query: ShownQuery;
}

/** How a cabinet stands, where it is, and the ways to the work on it. */
export function KvzOverview({ kvz, user, query }: Props) {
  const { t } = useTexts();
  const isAdmin = user.role === 'ADMIN';
  const tiles = useKvzTiles(kvz, isAdmin);
  // In German two codes read the same.
  const openIssues = new Set(
    kvz.issues.filter(({ active }) => active).map(({ code }) => t(`issueCodes.${code}`)),
  );
  return (
    <>
      <ObjectHeader
        testId="kvz-header-card"
        eyebrow={t('kvz')}
        title={nameKvz(kvz)}
        subtitle={
          <a href={buildMapLink('search', kvz)} target="_blank" rel="noreferrer" className="map-link">
            <MapPin size={18} aria-hidden />
            {kvz.address}
          </a>
        }
        status={kvz.status}
        progress={kvz.workProgress}
        progressLabel={t('workProgress')}
        actions={
          <>
            <a href={buildMapLink('route', kvz)} target="_blank" rel="noreferrer" className="button primary">
              <Route size={20} aria-hidden />
              {t('route')}
            </a>
            <RefreshButton query={query} />
          </>
        }
      >
        {[...openIssues].map((issue) => (
          <p key={issue} className="work-warning">
            {issue}
          </p>
        ))}
        <QueryState query={query} />
      </ObjectHeader>
      {isAdmin && <ImportWarningsPanel projectId={kvz.projectId} kvzNumber={kvz.number} />}
      <MenuGrid items={tiles} testId="kvz-menu-grid" />
      <GpsCoordinateButton
        projectId={kvz.projectId}
        kind="Kvz"
        objectId={kvz.id}
        label={cleanLabel(kvz.number, 'KVz')}
        version={kvz.version}
      />
      <ObjectEditTools projectId={kvz.projectId} kind="Kvz" id={kvz.id} canEdit={isAdmin} />
    </>
  );
}
