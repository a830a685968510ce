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

/** One icon for the same kind of work, at whatever object and on whichever screen it stands. */
export const taskIcons = {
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
export type TaskKey = keyof typeof taskIcons;
