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
 * The way into one part of the work at an object. It bears the same name and sign online and in the field, and the same
 * sign at every object.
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

/** How much of something is done, so that what is still open stands out among the tiles. */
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
