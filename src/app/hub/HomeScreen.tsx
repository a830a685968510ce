/*
 * Builds the start screen from a grid of tiles and the dashboard. The projects are queried once
 * here, and the result serves both the projects tile and the dashboard, so the two agree. The
 * tiles are put in display order: common ones first, then those for administrators, then the
 * settings.
 */
import {
  Cloud,
  FileSpreadsheet,
  FolderOpen,
  HardDrive,
  ListChecks,
  Package,
  Settings,
  Trash2,
} from 'lucide-react';
import type { User } from '../../core/contracts/accounts.ts';
import { MenuGrid, type MenuTile } from '../../core/ui/MenuGrid.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { type NavigationProject, useNavigationProjects } from '../../offline/hooks/useNavigationProjects.ts';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { Dashboard } from './Dashboard.tsx';

export function HomeScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const projects = useNavigationProjects(user);
  const tiles: MenuTile[] = [
    projectsTile(t('screenNav.homeTiles.projects'), projects.data),
    { key: 'tasks', to: '/tasks', label: t('screenNav.homeTiles.tasks'), icon: ListChecks },
    { key: 'materials', to: '/materials', label: t('materials.title'), icon: Package },
    {
      key: 'offline',
      to: '/offline?screen=packages',
      label: t('screenNav.homeTiles.offlineStorage'),
      icon: HardDrive,
    },
  ];
  // Hides the tiles from other users; the screens behind them need their own check of the role, as
  // AdminMenuScreen has.
  if (user.role === 'ADMIN') {
    tiles.push(
      { key: 'cloudStorage', to: '/cloud-storage', label: t('cloudStorage.title'), icon: Cloud },
      {
        key: 'import',
        to: '/projects/import',
        label: t('screenNav.homeTiles.importExcel'),
        icon: FileSpreadsheet,
      },
      { key: 'trash', to: '/admin/trash', label: t('screenNav.homeTiles.trash'), icon: Trash2 },
    );
  }
  // Added after the condition so that the settings stay last for both roles.
  tiles.push({ key: 'settings', to: '/settings', label: t('screenNav.homeTiles.settings'), icon: Settings });

  return (
    <>
      <LocalDataBanner />
      <PageHeader title={t('ui339.home')} description={user.name} />
      <MenuGrid items={tiles} />
      <Dashboard projects={projects} />
    </>
  );
}

/** Links directly to the project if there is only one that isn't archived. */
function projectsTile(label: string, projects: readonly NavigationProject[] | undefined): MenuTile {
  // While the projects are loading, this is an empty list, so the tile leads to '/projects' and
  // has no badge.
  const current = projects?.filter(({ status }) => status !== 'ARCHIVED') ?? [];
  // With three projects of which two are archived, the tile opens the remaining one and shows its
  // name, but the badge still says 3. With none or several current projects, it opens the list.
  const single = current.length === 1 ? current[0] : undefined;
  return {
    key: 'projects',
    to: single ? `/projects/${single.id}` : '/projects',
    label,
    subtitle: single?.name,
    badge: projects?.length,
    icon: FolderOpen,
    accent: 'primary',
  };
}
