/*
 * Renders one page header, one object header and one menu grid with fixed sample content, to show
 * how these components look. Labels go through the translation function, while names such as the
 * address are written out. The tiles differ on purpose in their optional parts: a numeric badge, a
 * badge of zero, a text badge, no badge, a subtitle, and two accents. The links lead to '?', and
 * the buttons have no click handler, so nothing here starts an action.
 */
import {
  ChartColumn,
  CircleDot,
  Download,
  FolderOpen,
  MapPin,
  Network,
  Plus,
  Ruler,
  Server,
} from 'lucide-react';
import { MenuGrid } from '../../src/core/ui/MenuGrid.tsx';
import { ObjectHeader } from '../../src/core/ui/ObjectHeader.tsx';
import { PageHeader } from '../../src/core/ui/PageHeader.tsx';
import { useTexts } from '../../src/translations/useTexts.ts';

/**
 * Returns a fragment, so the caller decides on the surrounding layout. The progress of 64 and the
 * badges are constants and do not depend on each other.
 */
export function Headers() {
  const { t } = useTexts();
  return (
    <>
      <PageHeader
        title={t('projectHeading')}
        description={t('projectIntro')}
        actions={
          <button type="button">
            <Plus size={20} aria-hidden /> {t('newProject')}
          </button>
        }
      />
      <ObjectHeader
        eyebrow={t('kvz')}
        title="12A07 · Lindenallee 14"
        subtitle="Ausbau Nordstadt"
        status="IN_PROGRESS"
        progress={64}
        progressLabel={t('workProgress')}
        actions={
          <button type="button" className="primary">
            <Download size={20} aria-hidden /> {t('screenNav.projectTiles.prepareOffline')}
          </button>
        }
      />
      <MenuGrid
        items={[
          {
            key: 'projects',
            to: '?',
            label: t('projects'),
            subtitle: 'Ausbau Nordstadt',
            icon: FolderOpen,
            badge: 3,
            accent: 'primary',
          },
          { key: 'kvz', to: '?', label: t('screenNav.projectTiles.kvz'), icon: Server, badge: 0 },
          { key: 'muffen', to: '?', label: t('screenNav.projectTiles.muffen'), icon: CircleDot, badge: 18 },
          { key: 'map', to: '?', label: t('screenNav.titles.map'), icon: MapPin, badge: '51 / 60' },
          { key: 'work', to: '?', label: t('screenNav.projectTiles.progress'), icon: ChartColumn },
          { key: 'topology', to: '?', label: t('screenNav.modules.topology.title'), icon: Network },
          {
            key: 'aufmass',
            to: '?',
            label: t('screenNav.modules.aufmass.title'),
            subtitle: t('screenNav.projectTiles.comingSoon'),
            icon: Ruler,
            accent: 'muted',
          },
        ]}
      />
    </>
  );
}
