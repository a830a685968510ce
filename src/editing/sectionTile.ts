import {
  Cable,
  Camera,
  ClipboardCheck,
  Layers,
  type LucideIcon,
  MessageSquare,
  Route,
  Settings2,
  Waypoints,
} from 'lucide-react';
import type { WorkObjectKind } from '../core/contracts/work.ts';
import type { MenuTile } from '../core/ui/MenuGrid.tsx';
import { type TextKey, translate } from '../translations/translate.ts';

/**
 * Returns the tile that opens one section of an object. Its name is the same online and in the field, and its icon
 * is the same for all kinds of objects.
 */
export function sectionTile(
  kind: WorkObjectKind,
  work: SectionWork,
  to: string,
  tile: TileLook = {},
): MenuTile {
  return {
    ...tile,
    key: work,
    to,
    label: translate(labels[kind][work] ?? 'ui339.general'),
    icon: icons[work],
    testId: `${kind.toLowerCase()}-tile-${work}`,
  };
}

export type TileLook = Pick<MenuTile, 'badge' | 'left' | 'accent'>;

/** Shows how much of the work is done. The tile stands out while some of it is left. */
export function countWork(done: number, total: number): TileLook {
  return { badge: `${done}/${total}`, left: total > 0 ? Math.max(0, total - done) : undefined };
}

const icons = {
  checklist: ClipboardCheck,
  installation: ClipboardCheck,
  cassettes: Layers,
  evs: Layers,
  cables: Cable,
  works: Cable,
  'splice-map': Waypoints,
  'splice-plan': Waypoints,
  trace: Route,
  photos: Camera,
  comments: MessageSquare,
  details: Settings2,
} as const satisfies Record<string, LucideIcon>;
export type SectionWork = keyof typeof icons;

const labels: Readonly<Record<WorkObjectKind, Partial<Record<SectionWork, TextKey>>>> = {
  Kvz: {
    checklist: 'screenNav.kvzTiles.checklist',
    cassettes: 'screenNav.kvzTiles.cassettes',
    cables: 'screenNav.kvzTiles.cables',
    trace: 'screenNav.kvzTiles.trace',
    photos: 'screenNav.kvzTiles.photos',
    comments: 'screenNav.kvzTiles.comments',
    details: 'screenNav.kvzTiles.details',
  },
  Muffe: {
    checklist: 'screenNav.muffeTiles.checklist',
    'splice-map': 'screenNav.muffeTiles.spliceMap',
    works: 'screenNav.muffeTiles.works',
    trace: 'screenNav.muffeTiles.trace',
    photos: 'screenNav.muffeTiles.photos',
    comments: 'screenNav.muffeTiles.comments',
    details: 'screenNav.muffeTiles.details',
  },
  Pop: {
    evs: 'screenNav.popTiles.evs',
    'splice-plan': 'screenNav.popTiles.splicePlan',
    cables: 'screenNav.popTiles.cables',
    installation: 'screenNav.popTiles.installation',
    photos: 'screenNav.popTiles.photos',
    comments: 'screenNav.popTiles.comments',
    details: 'screenNav.popTiles.details',
  },
};
