import {
  Building2,
  Cable,
  ChartNoAxesColumn,
  CircleDot,
  ClipboardList,
  Files,
  History,
  MapPin,
  Network,
  Package,
  Server,
  Settings,
} from 'lucide-react';
import { z } from 'zod';
import { apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { countQuery, readQuery } from '../core/api/readQuery.ts';
import type { User } from '../core/contracts/accounts.ts';
import { MapCounts } from '../core/contracts/mapModel.ts';
import type { WorkFigures } from '../core/contracts/work.ts';
import { formatPercent } from '../core/display/formatPercent.ts';
import type { MenuTile } from '../core/ui/MenuGrid.tsx';
import { useOfflineAwareQuery } from '../offline/hooks/useOfflineAwareQuery.ts';
import { useOfflineData } from '../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../offline/packages/findStoredPackage.ts';
import { useTexts } from '../translations/useTexts.ts';
import { mapModelFromPackage } from '../views/map/mapModelFromPackage.ts';

/** The tiles that lead to a project's areas, with the number of records in each. */
export function useProjectTiles(projectId: string, user: User, summary: WorkFigures | undefined): MenuTile[] {
  const { t } = useTexts();
  const offline = useOfflineData();
  const { localOnly } = offline;
  const cableCount = useCableCount(projectId);
  const mapCounts = useMapCounts(projectId);
  // If the device has only a part of the project, its counts would be too low.
  const isPart = localOnly && findStoredPackage(offline, projectId)?.preparation?.complete === false;
  const objectCounts = isPart ? undefined : summary?.objectCounts;
  const percent = summary?.overall.percent;
  const base = `/projects/${projectId}`;

  const tiles: MenuTile[] = [
    {
      key: 'popEvs',
      to: `${base}/popEvs`,
      label: t('screenNav.projectTiles.popEvs'),
      badge: objectCounts?.Pop?.total,
      icon: Building2,
    },
    {
      key: 'muffen',
      to: `${base}/muffen`,
      label: t('screenNav.projectTiles.muffen'),
      badge: objectCounts?.Muffe?.total,
      icon: CircleDot,
    },
    {
      key: 'kvz',
      to: `${base}/kvz`,
      label: t('screenNav.projectTiles.kvz'),
      badge: objectCounts?.Kvz?.total,
      icon: Server,
    },
    {
      key: 'topology',
      to: `${base}/topology`,
      label: t('screenNav.modules.topology.title'),
      icon: Network,
    },
    {
      key: 'map',
      to: `${base}/map`,
      label: t('screenNav.modules.map.title'),
      badge: mapCounts && !isPart ? `${mapCounts.geocodedObjects} / ${mapCounts.totalObjects}` : undefined,
      icon: MapPin,
    },
    {
      key: 'cables',
      to: `${base}/cables`,
      label: t('screenNav.projectTiles.cables'),
      badge: isPart ? undefined : cableCount,
      icon: Cable,
    },
    {
      key: 'materials',
      to: `/materials?projectId=${projectId}`,
      label: t('materials.title'),
      icon: Package,
    },
    {
      key: 'progress',
      to: `${base}/work.title`,
      label: t('screenNav.projectTiles.progress'),
      badge: typeof percent === 'number' ? formatPercent(percent) : undefined,
      icon: ChartNoAxesColumn,
    },
    {
      key: 'history',
      to: `${base}/history`,
      label: t('screenNav.projectTiles.history'),
      icon: History,
    },
    {
      key: 'documents',
      to: `${base}/documents`,
      label: t('screenNav.projectTiles.documents'),
      subtitle: localOnly ? t('screenNav.projectTiles.onlineOnly') : undefined,
      icon: Files,
    },
  ];
  if (user.role !== 'ADMIN') return tiles;
  return [
    ...tiles,
    {
      key: 'periodReport',
      to: `${base}/period-report`,
      label: t('periodReport.tileTitle'),
      icon: ClipboardList,
    },
    {
      key: 'adminSettings',
      to: `${base}/tools`,
      label: t('screenNav.projectTiles.adminSettings'),
      icon: Settings,
    },
  ];
}

const MapAnswer = z.object({ counts: MapCounts }).transform(({ counts }) => counts);

function useCableCount(projectId: string): number | undefined {
  const { data } = useOfflineAwareQuery(
    countQuery(queryKeys.cablesCount(projectId), apiPath`/projects/${projectId}/cables?page=1`),
    (offline) => findStoredPackage(offline, projectId)?.cables.length,
  );
  return data;
}

function useMapCounts(projectId: string): MapCounts | undefined {
  const { data } = useOfflineAwareQuery(
    readQuery(queryKeys.mapCounts(projectId), apiPath`/projects/${projectId}/map`, MapAnswer),
    (offline) => {
      const stored = findStoredPackage(offline, projectId);
      return stored && mapModelFromPackage(stored).counts;
    },
  );
  return data;
}
